// Blurs and darkens what lies behind a view: pass 0 shrinks, 1 and 2 blur down and across.
@name Dravik/Env/BGdim
uniform sampler2D _MainTex;       // = white
uniform float _DownSampleValue;   // = 1
VARYING vec2 texel;
@pass
@vertex
void main() { Place(); texel = 1.0 / vec2(textureSize(_MainTex, 0)); }
@fragment
void main() {
    vec2 reach = texel * _DownSampleValue;
    color = (texture(_MainTex, uv + reach) + texture(_MainTex, uv - reach) + texture(_MainTex, uv + vec2(reach.x, -reach.y)) +
             texture(_MainTex, uv + vec2(-reach.x, reach.y))) * vec4(vec3(0.22), 0.25);
}
@pass
@vertex
void main() { Place(); texel = vec2(0.0, 1.0 / float(textureSize(_MainTex, 0).y)); }
@fragment
void main() {
    vec2 reach = texel * _DownSampleValue;
    color = texture(_MainTex, uv) * 0.4 + (texture(_MainTex, uv + reach) + texture(_MainTex, uv - reach)) * 0.2 +
            (texture(_MainTex, uv + reach * 2.0) + texture(_MainTex, uv - reach * 2.0)) * 0.1;
}
@pass
@vertex
void main() { Place(); texel = vec2(1.0 / float(textureSize(_MainTex, 0).x), 0.0); }
@fragment
void main() {
    vec2 reach = texel * _DownSampleValue;
    color = texture(_MainTex, uv) * 0.4 + (texture(_MainTex, uv + reach) + texture(_MainTex, uv - reach)) * 0.2 +
            (texture(_MainTex, uv + reach * 2.0) + texture(_MainTex, uv - reach * 2.0)) * 0.1;
}
