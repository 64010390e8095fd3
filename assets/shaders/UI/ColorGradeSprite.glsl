// Adjusts the saturation and brightness of a picture.
uniform float _Sat = 1.0;
uniform float _Val = 1.0;
uniform float _Emission;

vec4 Surface() {
    vec4 c = Picture(uv) * tint;
    float grey = dot(c.rgb, vec3(0.2126, 0.7152, 0.0722));
    return vec4(mix(vec3(grey), c.rgb, _Sat) * (_Val + _Emission), c.a);
}
