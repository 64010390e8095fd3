// Dissolves a sprite in a noise pattern with a glowing edge. _Cutoff: 0 shows all of it, 1 nothing.
uniform float _Cutoff;
uniform float _EdgeWidth = 0.05;
uniform vec4 _EdgeColor = vec4(1.0);
uniform sampler2D _NoiseTex;        // white: uses the shader's own noise

vec4 Surface() {
    vec4 c = Picture(uv) * tint;
    float grain = texture(_NoiseTex, across).r;
    if (textureSize(_NoiseTex, 0).x < 2) grain = Noise(across * 9.0) * 0.7 + Noise(across * 31.0) * 0.3;
    float left = grain * 0.998 + 0.001 - _Cutoff * (1.0 + _EdgeWidth) + _EdgeWidth * step(_Cutoff, 0.0);
    c.rgb = mix(c.rgb, _EdgeColor.rgb, step(left, _EdgeWidth) * step(0.0001, _Cutoff));
    c.a *= step(0.0, left);
    return c;
}
