// Imitates an old display: fine fixed lines, and a soft bright one that moves down.
uniform vec4 _LineColor = vec4(0.45, 1.0, 0.95, 0.35);
uniform float _LineSpeed = 0.45;            // heights a second
uniform float _LineThickness = 0.04;        // in heights of the picture
uniform float _LineSoftness = 0.06;         // in heights of the picture
uniform float _LineCount = 1.0;
uniform float _GridStrength = 0.18;
uniform float _GridFrequency = 240.0;

vec4 Surface() {
    float away = abs(fract(across.y * _LineCount + _Time.y * _LineSpeed) - 0.5) / max(_LineCount, 1.0);
    float line = 1.0 - smoothstep(_LineThickness * 0.5, _LineThickness * 0.5 + max(_LineSoftness, 0.0001), away);
    float grid = _GridStrength * step(0.5, fract(across.y * _GridFrequency * 0.5));
    return vec4(_LineColor.rgb, _LineColor.a * clamp(line + grid, 0.0, 1.0) * PictureAt(Place(uv)).a) * tint;
}
