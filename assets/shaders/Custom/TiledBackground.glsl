// A fixed background with a scrolling picture. The picture may be a grid of tiles, which are then arranged randomly.
#pragma keywords _RANDOMTILES_ON _USEFOGFADE_ON _BRIGHTNESSANIM_ON
uniform vec4 _ScrollOffset;         // x, y, and whole pictures that were subtracted from x
uniform vec4 _Tiling = vec4(1.0, 1.0, 0.0, 0.0);
uniform float _AtlasColumns = 1.0;
uniform float _AtlasRows = 1.0;
uniform float _AtlasSeed;
uniform float _AtlasInset = 0.002;
uniform float _RandomTiles;
uniform float _ForceTileIndex = -1.0;
uniform float _Brightness = 1.0;
uniform float _Saturation = 1.0;
uniform float _Contrast = 1.0;
uniform float _BrightnessAnimSpeed;
uniform float _BrightnessAnimAmplitude;
uniform float _BrightnessAnimOffset;
uniform float _UseFogFade;
uniform vec4 _FogColor = vec4(0.5, 0.5, 0.6, 1.0);
uniform float _FogAmount;

vec4 Surface() {
    vec2 grid = max(vec2(_AtlasColumns, _AtlasRows), 1.0);
    float tiles = grid.x * grid.y;
    vec2 place = Place(uv) * _Tiling.xy + _ScrollOffset.xy;
    vec4 c;
    if (tiles > 1.5) {
        vec2 cell = vec2(mod(floor(place.x) + _ScrollOffset.z, 1024.0), floor(place.y)), inside = clamp(fract(place), _AtlasInset, 1.0 - _AtlasInset);
        float number = mod(cell.x + cell.y * grid.x, tiles);
#ifndef _RANDOMTILES_ON
        if (_RandomTiles > 0.5)
#endif
            number = floor(Random(cell + _AtlasSeed) * tiles);
        if (_ForceTileIndex >= 0.0) number = mod(_ForceTileIndex, tiles);
        vec2 tile = vec2(mod(number, grid.x), grid.y - 1.0 - floor(number / grid.x));   // from the upper left
        vec2 at = _Region.xy + (tile + inside) / grid * _Region.zw, step = _Region.zw / grid;
        c = Divided(textureGrad(_MainTex, at, dFdx(place) * step, dFdy(place) * step));
    } else c = PictureAt(place);

    c *= tint;
    c.rgb = mix(vec3(dot(c.rgb, vec3(0.2126, 0.7152, 0.0722))), c.rgb, _Saturation);
    c.rgb = (c.rgb - 0.5) * _Contrast + 0.5;
    float light = _Brightness;
#ifndef _BRIGHTNESSANIM_ON
    if (_BrightnessAnimSpeed > 0.001)
#endif
        light *= 1.0 + _BrightnessAnimAmplitude * sin(_Time.x * _BrightnessAnimSpeed + _BrightnessAnimOffset);
    c.rgb = max(c.rgb * light, 0.0);
#ifndef _USEFOGFADE_ON
    if (_UseFogFade > 0.5)
#endif
        c.rgb = mix(c.rgb, _FogColor.rgb, _FogAmount * _FogColor.a);
    return c;
}
