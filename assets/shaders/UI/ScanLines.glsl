// Imitates an old display: fine fixed lines, and a soft bright one that moves down.
uniform vec4 _LineColor = vec4(0.45, 1.0, 0.95, 0.35);
uniform float _LineSpeed = 0.45;            // heights a second
uniform float _LineThickness = 0.04;        // in heights of the picture
uniform float _LineSoftness = 0.06;         // in heights of the picture
uniform float _LineCount = 1.0;
uniform float _GridStrength = 0.18;
uniform float _GridFrequency = 240.0;

vertex float lines = across.y * _LineCount + _Time.y * _LineSpeed;
vertex float rows = across.y * _GridFrequency * 0.5;
vertex float soft = max(_LineSoftness, 0.0001);
vertex float slope = 1.0 / (soft * max(_LineCount, 1.0));
vertex float edge = 0.5 * _LineThickness / soft;

vec4 Surface() {                            // it often covers the whole screen, so it has to be cheap
    float away = clamp(abs(fract(lines) - 0.5) * slope - edge, 0.0, 1.0);
    float line = 1.0 - away * away * (3.0 - 2.0 * away);
    float grid = fract(rows) < 0.5 ? 0.0 : _GridStrength;
    return vec4(_LineColor.rgb, _LineColor.a * min(line + grid, 1.0) * texture(_MainTex, uv).a) * tint;
}
