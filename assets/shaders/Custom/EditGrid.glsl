// The grid of the edit mode. It spreads from a point and scrolls with the road. The cell under the finger is highlighted.
uniform float _Cell = 0.5;
uniform float _MajorEvery = 4.0;          // cells from one strong line to the next
uniform float _LineWidth = 0.02;
uniform float _Way;                       // distance that the road has scrolled
uniform vec4 _From;
uniform float _Reach = 1000.0;            // radius up to which the grid is visible
uniform vec4 _Minor = vec4(0.15, 0.85, 0.85, 0.16);
uniform vec4 _Major = vec4(0.2, 0.95, 0.95, 0.38);
uniform vec4 _Mark;
uniform vec4 _MarkColor = vec4(0.0);
uniform vec4 _Dark = vec4(0.01, 0.03, 0.07, 0.55);

float Lines(vec2 at, float spacing, float width) {
    if (spacing < 0.001) return 0.0;
    vec2 off = abs(fract(at / spacing + 0.5) - 0.5) * spacing, pixel = fwidth(at);
    vec2 line = 1.0 - smoothstep(vec2(width * 0.5), width * 0.5 + pixel * 1.2, off);
    return max(line.x, line.y);
}

vec4 Over(vec4 below, vec4 above) {
    float a = above.a + below.a * (1.0 - above.a);
    return vec4((above.rgb * above.a + below.rgb * below.a * (1.0 - above.a)) / max(a, 0.001), a);
}

vec4 Surface() {
    vec2 at = position.xy + vec2(_Way, 0.0);
    float far = distance(position.xy, _From.xy), behind = _Reach - far;
    float seen = smoothstep(0.0, 1.5, behind), front = seen * exp(-max(behind, 0.0) * 0.35);
    float near = distance(position.xy, _Mark.xy), spot = exp(-near * near * 0.35) * _MarkColor.a;

    vec4 minor = vec4(mix(_Minor.rgb, _MarkColor.rgb, spot), _Minor.a * (1.0 + 2.0 * front + 3.0 * spot));
    vec4 major = vec4(mix(_Major.rgb, _MarkColor.rgb, spot), _Major.a * (1.0 + front + spot));
    minor.a *= Lines(at, _Cell, _LineWidth);
    major.a *= Lines(at, _Cell * _MajorEvery, _LineWidth * 2.0);
    vec4 light = vec4(_Major.rgb, front * 0.16);
    float ring = smoothstep(0.09, 0.03, abs(near - 0.55 - 0.12 * sin(_Time.y * 8.0))) * _MarkColor.a;
    vec4 c = Over(Over(Over(_Dark, light), minor), major);
    c = Over(c, vec4(_MarkColor.rgb, ring));
    return vec4(c.rgb, c.a * seen) * tint;
}
