// A ring of light on the floor, with a glow inside; it breathes slowly.
@name Role/ShowRing
@queue 3000
@blend add
@depthwrite off
@tag RenderType Transparent
uniform vec4 _Color;  // = 1 0.72 0.3 1
@pass
@fragment
void main() {
    float away = length(uv * 2.0 - 1.0);
    float ring = smoothstep(0.80, 0.84, away) * (1.0 - smoothstep(0.87, 0.91, away));
    float glow = smoothstep(0.25, 0.84, away) * (1.0 - smoothstep(0.84, 1.0, away));
    color = vec4(_Color.rgb, _Color.a * (ring * 0.9 + glow * (0.3 + 0.1 * sin(time.x * 1.6))));
}
