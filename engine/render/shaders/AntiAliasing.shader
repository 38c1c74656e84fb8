// Blends along edges, which it finds by their brightness.
@name Screen/AntiAliasing
uniform sampler2D _MainTex;     // = white
@pass
@fragment
float Bright(vec2 at) { return dot(texture(_MainTex, at).rgb, vec3(0.3, 0.59, 0.11)); }
void main() {
    vec2 texel = 1.0 / vec2(textureSize(_MainTex, 0));
    vec4 here = texture(_MainTex, uv);
    float nw = Bright(uv + vec2(-texel.x, texel.y)), ne = Bright(uv + texel), sw = Bright(uv - texel), se = Bright(uv + vec2(texel.x, -texel.y));
    float middle = dot(here.rgb, vec3(0.3, 0.59, 0.11));
    float low = min(middle, min(min(nw, ne), min(sw, se))), high = max(middle, max(max(nw, ne), max(sw, se)));
    if (high - low < max(0.05, high * 0.12)) {
        color = here;
        return;
    }
    vec2 along = vec2(sw + se - nw - ne, nw + sw - ne - se);
    along = clamp(along / (min(abs(along.x), abs(along.y)) + max((nw + ne + sw + se) * 0.03, 0.008)), -8.0, 8.0) * texel;
    vec4 near = 0.5 * (texture(_MainTex, uv + along * (1.0 / 3.0 - 0.5)) + texture(_MainTex, uv + along * (2.0 / 3.0 - 0.5)));
    vec4 wide = near * 0.5 + 0.25 * (texture(_MainTex, uv - along * 0.5) + texture(_MainTex, uv + along * 0.5));
    float bright = dot(wide.rgb, vec3(0.3, 0.59, 0.11));
    color = bright < low || bright > high ? near : wide;
}
