// What makes a car stand on the road when the sun throws no shadow: dark below the whole car, soft around it.
@name Car/Shadow
@queue 2450
@blend alpha
@depthwrite off
@depthoffset 6
@tag RenderType Transparent
uniform vec4 _Color;  // = 0.02 0.03 0.05 0.82
@pass
@fragment
void main() {
    vec2 beyond = max(abs(uv * 2.0 - 1.0) - vec2(0.58, 0.76), 0.0) / vec2(0.42, 0.24);
    float light = min(length(beyond), 1.0);
    color = vec4(_Color.rgb, _Color.a * (1.0 - light) * (1.0 - light) * (1.0 - Fog()));
}
