// A picture that runs through its sprite, in pictures a second.
uniform float _ScrollSpeedX;
uniform float _ScrollSpeedY;

vec4 Surface() { return PictureAt(Place(uv) - _Time.x * vec2(_ScrollSpeedX, _ScrollSpeedY)) * tint; }
