// Soft light, first half: pass 0 shrinks; 1 and 2, or the wider 3 and 4, blur down and across by "_Parameter".x pixels.
@name Screen/Blur
uniform sampler2D _MainTex;  // = white
uniform vec4 _Parameter;     // = 1 -1 0 0
VARYING vec2 texel;
@pass
@fragment
void main() {
    vec2 corner = 0.5 / vec2(textureSize(_MainTex, 0));
    color = (texture(_MainTex, uv + corner) + texture(_MainTex, uv - corner) + texture(_MainTex, uv + vec2(corner.x, -corner.y)) +
             texture(_MainTex, uv + vec2(-corner.x, corner.y))) * 0.25;
}
@pass
@vertex
void main() { Place(); texel = vec2(0.0, 1.0) * _Parameter.x / vec2(textureSize(_MainTex, 0)); }
@fragment
void main() {
    color = texture(_MainTex, uv) * 0.3;
    for (int i = 1; i <= 2; ++i) color += (texture(_MainTex, uv + texel * float(i)) + texture(_MainTex, uv - texel * float(i))) * (0.225 - 0.1 * float(i - 1));
}
@pass
@vertex
void main() { Place(); texel = vec2(1.0, 0.0) * _Parameter.x / vec2(textureSize(_MainTex, 0)); }
@fragment
void main() {
    color = texture(_MainTex, uv) * 0.3;
    for (int i = 1; i <= 2; ++i) color += (texture(_MainTex, uv + texel * float(i)) + texture(_MainTex, uv - texel * float(i))) * (0.225 - 0.1 * float(i - 1));
}
@pass
@vertex
void main() { Place(); texel = vec2(0.0, 1.0) * _Parameter.x / vec2(textureSize(_MainTex, 0)); }
@fragment
void main() {
    color = texture(_MainTex, uv) * 0.3;
    for (int i = 1; i <= 3; ++i) color += (texture(_MainTex, uv + texel * float(i)) + texture(_MainTex, uv - texel * float(i))) * (0.1917 - 0.075 * float(i - 1));
}
@pass
@vertex
void main() { Place(); texel = vec2(1.0, 0.0) * _Parameter.x / vec2(textureSize(_MainTex, 0)); }
@fragment
void main() {
    color = texture(_MainTex, uv) * 0.3;
    for (int i = 1; i <= 3; ++i) color += (texture(_MainTex, uv + texel * float(i)) + texture(_MainTex, uv - texel * float(i))) * (0.1917 - 0.075 * float(i - 1));
}
