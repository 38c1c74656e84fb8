// Arrows on the road ahead: light ones to follow, warm ones where a drift pays. Only the vertices' alpha counts, and the
// second texture coordinate tells the kind.
@name Track/GuideMark
@queue 2450
@blend alpha
@depthwrite off
@depthoffset 3
@cull off
@tag RenderType Transparent
uniform vec4 _Color;       // = 0.35 0.92 1.0 0.85
uniform vec4 _DriftColor;  // = 1.0 0.62 0.16 0.9
@pass
@fragment
void main() {
    // An arrowhead per piece, its point towards the far end.
    float side = abs(uv.x - 0.5) * 2.0, along = fract(uv.y) + side * 0.45 - 0.45;
    float shown = smoothstep(0.02, 0.08, along) * smoothstep(0.52, 0.46, along) * smoothstep(1.0, 0.92, side);
    vec4 kind = mix(_Color, _DriftColor, uv2.x);
    color = vec4(kind.rgb, kind.a * shown * tint.a * (1.0 - Fog()));
}
