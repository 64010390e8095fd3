// A slanted band of light that moves over the opaque parts of a picture.
uniform float _Progress;            // 0 and 1: outside the picture
uniform float _Intensity = 1.0;
uniform float _Width = 0.14;        // half the width of the band, in widths of the picture
uniform float _Slant = 0.35;        // units to the right for each unit upwards

vec4 Surface() {
    float lean = _Slant * _Area.w / _Area.z, reach = _Width + 0.5 * abs(lean);
    float middle = mix(-reach, 1.0 + reach, _Progress) + (across.y - 0.5) * lean;
    float band = 1.0 - smoothstep(0.0, _Width, abs(across.x - middle));
    return vec4(tint.rgb * _Intensity, tint.a * band * band * PictureAt(Place(uv)).a);
}
