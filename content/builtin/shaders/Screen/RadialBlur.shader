// Speed: the picture streams away from a centre, which stays sharp, and so does what the exclusion mask covers.
@name Screen/RadialBlur
@keywords ENABLE_MOTION_CULL
uniform sampler2D _MainTex;          // = white
uniform sampler2D _OrgTex;           // = white
uniform sampler2D _MaskTex;          // = white
uniform sampler2D _ExcludeBlurMask;  // = black
uniform float _Level;                // = 1
uniform float _CenterX;              // = 0.5
uniform float _CenterY;              // = 0.5
@pass
@fragment
void main() {
    vec2 outward = uv - vec2(_CenterX, _CenterY);
    vec4 streamed = vec4(0.0);
    for (int i = 0; i < 6; ++i) streamed += texture(_MainTex, uv - outward * (float(i) * 0.0022 * _Level));
    float share = smoothstep(0.10, 0.45, length(outward)) * texture(_MaskTex, uv).r;
#ifdef ENABLE_MOTION_CULL
    share *= 1.0 - texture(_ExcludeBlurMask, uv).r;
#endif
    color = mix(texture(_OrgTex, uv), streamed / 6.0, share);
}
