// A rain drop on the lens: bends the screen behind it. "_ScreenTex" is a copy of the picture.
@name Weather/ScreenDrop
@queue 3100
@blend alpha
@depthwrite off
@cull off
@tag RenderType Transparent
uniform sampler2D _ScreenTex;  // = gray
uniform sampler2D _MainTex;    // = soft
@pass
@fragment
void main() {
    vec2 bend = (uv - 0.5) * 2.0;
    float inside = 1.0 - smoothstep(0.75, 1.0, length(bend));
    vec2 at = gl_FragCoord.xy * targetSize.zw - bend * 0.05;
    color = vec4(texture(_ScreenTex, at).rgb * (0.92 + 0.18 * bend.y) + 0.04, inside * tint.a);
}
