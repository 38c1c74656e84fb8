// Soft light, second half. Pass 0 changes brightness; 1 also lays the blurred picture over it; 2 adds saturation and contrast.
@name Screen/ColorAdjust
uniform sampler2D _MainTex;   // = white
uniform sampler2D _BlendTex;  // = black
uniform float _Brightness;    // = 1
uniform float _Saturation;    // = 1
uniform float _Contrast;      // = 1
@pass
@fragment
void main() {
    vec4 source = texture(_MainTex, uv);
    color = vec4(source.rgb * _Brightness, source.a);
}
@pass
@fragment
void main() {
    vec4 source = texture(_MainTex, uv);
    vec3 glow = texture(_BlendTex, uv).rgb;
    color = vec4(mix(source.rgb, 1.0 - (1.0 - source.rgb) * (1.0 - glow), 0.35) * _Brightness, source.a);
}
@pass
@fragment
void main() {
    vec4 source = texture(_MainTex, uv);
    vec3 glow = texture(_BlendTex, uv).rgb;
    vec3 lit = mix(source.rgb, 1.0 - (1.0 - source.rgb) * (1.0 - glow), 0.35) * _Brightness;
    lit = mix(vec3(dot(lit, vec3(0.3, 0.59, 0.11))), lit, _Saturation);
    color = vec4(mix(vec3(0.5), lit, _Contrast), source.a);
}
