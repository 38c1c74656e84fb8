@name Screen/Tonemapping
uniform sampler2D _MainTex;     // = white
uniform float _MiddleGrey;      // = 0.2
uniform float _WhiteScale;      // = 5
@pass
@fragment
void main() {
    vec4 source = texture(_MainTex, uv);
    // 0.2 leaves ordinary colours nearly alone; the curve only bends what is bright.
    vec3 light = source.rgb * (_MiddleGrey / 0.2);
    float bright = dot(light, vec3(0.3, 0.59, 0.11));
    float shown = bright * (1.0 + bright / (_WhiteScale * _WhiteScale)) / (1.0 + 0.15 * bright);
    color = vec4(light * (shown / max(bright, 0.001)), source.a);
}
