// Light that spills over: pass 0 keeps what is bright, 1 blurs along "_offsets", 2 adds it to the picture.
@name Bloom
uniform sampler2D _MainTex;       // = white
uniform sampler2D _BlurTex;       // = black
uniform vec4 _colorThreshold;     // = 0.5 0.5 0.5 1
uniform vec4 _offsets;            // = 0 1 0 0
uniform vec4 _bloomColor;         // = 1 1 1 1
uniform float _bloomFactor;       // = 0.5
@pass
@fragment
void main() { color = clamp(texture(_MainTex, uv) - _colorThreshold, 0.0, 1.0); }
@pass
@fragment
void main() {
    vec2 reach = _offsets.xy / vec2(textureSize(_MainTex, 0));
    color = texture(_MainTex, uv) * 0.4 + (texture(_MainTex, uv + reach) + texture(_MainTex, uv - reach)) * 0.2 +
            (texture(_MainTex, uv + reach * 2.0) + texture(_MainTex, uv - reach * 2.0)) * 0.1;
}
@pass
@fragment
void main() {
    vec4 source = texture(_MainTex, uv);
    color = vec4(source.rgb + texture(_BlurTex, uv).rgb * _bloomColor.rgb * _bloomFactor, source.a);
}
