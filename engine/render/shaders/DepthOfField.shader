@name Screen/DepthOfField
uniform sampler2D _MainTex;             // = white
uniform sampler2D _CameraDepthTexture;  // = white
uniform vec4 _Focus;                    // = 12 10 2 0
uniform vec4 _CameraRange;              // = 0.3 1000 0 0
@pass
@fragment
void main() {
    float stored = texture(_CameraDepthTexture, uv).r;
    float away = _CameraRange.x * _CameraRange.y / (_CameraRange.y - stored * (_CameraRange.y - _CameraRange.x));
    float blur = clamp((abs(away - _Focus.x) - _Focus.y) / (_Focus.y * 2.0), 0.0, 1.0) * _Focus.z;
    vec2 reach = blur * targetSize.zw;
    color = texture(_MainTex, uv) * 0.2;
    for (int i = 0; i < 8; ++i) {
        float angle = float(i) * 0.7854, far = i % 2 == 0 ? 1.0 : 2.0;
        color += texture(_MainTex, uv + vec2(cos(angle), sin(angle)) * reach * far) * 0.1;
    }
}
