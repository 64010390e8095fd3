// The collapse: a wall of falling data with a jagged front and darkness behind. Blocks fly into it from ahead.
uniform vec2 _Size = vec2(14.0, 80.0);   // size of the whole wall in units
uniform float _Ahead = 2.6;         // distance from the front to the right edge
uniform float _Block = 0.22;
uniform float _Bit = 0.1;           // size of a square; a character has 3 by 5 of them

vec4 Surface() {
    vec2 at = across * _Size - vec2(_Size.x - _Ahead, 0.0);
    float row = floor(at.y / _Block), beat = floor(_Time.x * 12.0);

    // The front: slow waves, and rows that sometimes jump ahead.
    float tongue = 1.1 * (Noise(vec2(row * 0.11, _Time.x * 1.7)) - 0.5) + 0.5 * (Noise(vec2(row * 0.4, _Time.x * 4.0)) - 0.5);
    float torn = step(0.86, Random(vec2(row, beat))) * Random(vec2(beat, row)) * 0.9;
    float front = at.x - floor((tongue + torn) / _Block) * _Block;

    // Ahead of it: flying blocks, with a higher density close to the front.
    float flight = _Time.x * (5.0 + 6.0 * Random(vec2(row, 5.0)));
    float near = 1.0 - clamp(front / _Ahead, 0.0, 1.0);
    float loose = step(1.0 - 0.42 * near * near * near, Random(vec2(floor((at.x + flight) / _Block), row)));
    if (front > 0.0) return vec4(mix(tint.rgb, vec3(1.0), 0.25 * near), loose * near * tint.a);

    // Behind it: columns of characters that fall and fade.
    float deep = -front, column = floor(at.x / (_Bit * 4.0));
    vec2 bit = floor(vec2(at.x, at.y + _Time.x * (3.0 + 6.0 * Random(vec2(column, 1.0)))) / _Bit);
    vec2 part = mod(bit, vec2(4.0, 6.0)), sign = floor(bit / vec2(4.0, 6.0));
    float lit = step(part.x, 2.5) * step(part.y, 4.5) * step(0.42, Random(part + 7.0 * mod(sign, 97.0)));
    lit *= (0.25 + 0.75 * Random(sign)) * exp(-deep * 0.42);
    vec3 c = mix(vec3(0.016, 0.027, 0.051), tint.rgb, min(1.0, lit + 0.5 * exp(-deep * 2.2)));
    return vec4(mix(c, vec3(1.0, 0.93, 0.95), 0.85 * step(deep, _Block * 0.6)), tint.a);
}
