// Shows only the part of a sprite between two positions on its x axis, with soft ends.
uniform float _LeftPos = -1000.0;
uniform float _RightPos = 1000.0;
uniform float _Softness = 0.0001;

vec4 Surface() {
    float x = _Area.x + across.x * _Area.z, soft = max(_Softness, 0.0001);
    return Picture(uv) * tint * vec4(1.0, 1.0, 1.0, clamp((x - _LeftPos) / soft, 0.0, 1.0) * clamp((_RightPos - x) / soft, 0.0, 1.0));
}
