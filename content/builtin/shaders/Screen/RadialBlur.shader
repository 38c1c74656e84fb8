// Speed: the picture streams away from a centre, which stays sharp, and so does what the exclusion mask covers. Pass 1 lets a
// small copy stream, pass 0 lays it over the picture.
@name Screen/RadialBlur
@keywords ENABLE_MOTION_CULL BLUR_MASK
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
    float share = smoothstep(0.10, 0.45, length(uv - vec2(_CenterX, _CenterY)));
#ifdef BLUR_MASK
    share *= texture(_MaskTex, uv).r;
#endif
#ifdef ENABLE_MOTION_CULL
    share *= 1.0 - texture(_ExcludeBlurMask, uv).r;
#endif
    color = mix(texture(_OrgTex, uv), texture(_MainTex, uv), share);
}
@pass
@fragment
void main() {
    vec2 outward = uv - vec2(_CenterX, _CenterY);
    vec4 streamed = vec4(0.0);
    for (int i = 0; i < 6; ++i) streamed += texture(_MainTex, uv - outward * (float(i) * 0.0022 * _Level));
    color = streamed / 6.0;
}
