// Light that fades to both sides, and optionally upwards.
uniform float _Rising = 0.0;

vec4 Surface() {
    float side = 1.0 - abs(across.x * 2.0 - 1.0);
    return vec4(tint.rgb, tint.a * side * side * (1.0 - _Rising * across.y));
}
