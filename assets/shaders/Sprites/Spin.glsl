// A disc that rotates around its vertical axis, more slowly while its face is visible. Neighbours have different phases, so that a
// row of them looks like a wave.
uniform float _Speed = 3.0;         // radians a second
uniform float _Thickness = 0.16;    // its width when it is seen from the side
uniform vec4 _Shine = vec4(1.0, 0.97, 0.85, 1.0);

vec4 Surface() {
    float turn = _Time.x * _Speed - 0.2 * (position.x - (across.x - 0.5) * _Area.z);
    float width = mix(_Thickness, 1.0, sqrt(abs(cos(turn))));
    vec2 place = Place(uv);
    place.x = (place.x - 0.5) / width + 0.5;
    if (abs(place.x - 0.5) > 0.5) return vec4(0.0);
    vec4 c = PictureAt(place) * tint;
    float glint = 1.0 - smoothstep(0.0, 0.16, abs(place.x + place.y * 0.5 - 0.75 - 1.6 * sin(turn)));
    return vec4(mix(c.rgb * (0.72 + 0.28 * width), _Shine.rgb, glint * 0.6), c.a);
}
