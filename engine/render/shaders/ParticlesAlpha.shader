@name Particles/Alpha
@queue 3000
@blend alpha
@depthwrite off
@cull off
@keywords SOFT_PARTICLES
@tag RenderType Transparent
uniform sampler2D _MainTex;     // = soft
uniform vec4 _TintColor;        // = 1 1 1 1
uniform float _ClearView;       // = 0
uniform sampler2D _CameraDepthTexture;  // = white
@pass
@vertex
void main() {
    Place();
    tint *= _TintColor;
    tint.a *= clamp(viewDepth / max(_ClearView, 0.001), 0.0, 1.0);  // m before the camera that it must not hide
}
@fragment
void main() {
    color = texture(_MainTex, uv) * tint;
#ifdef SOFT_PARTICLES
    float near = cameraRange.x, far = cameraRange.y;
    float behind = texture(_CameraDepthTexture, gl_FragCoord.xy * targetSize.zw).r;
    behind = near * far / (far - behind * (far - near));
    color.a *= clamp((behind - viewDepth) * 2.0, 0.0, 1.0);
#endif
    color.rgb = mix(color.rgb, fogColor.rgb, Fog());
}
