// A picture that scrolls within its sprite. The unit of speed is pictures a second.
uniform float _ScrollSpeedX;
uniform float _ScrollSpeedY;
uniform float _Fade = 0.0;          // length of the soft ends, as a part of the width

vec4 Surface() {
    float ends = smoothstep(0.0, _Fade + 0.0001, min(across.x, 1.0 - across.x));
    return PictureAt(Place(uv) - _Time.x * vec2(_ScrollSpeedX, _ScrollSpeedY)) * tint * vec4(1.0, 1.0, 1.0, ends);
}
