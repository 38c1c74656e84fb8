// Pictures of single objects: what was drawn over the opaque parts must leave a usable alpha behind. "_Alpha" is the
// picture of the opaque parts alone.
@name Hidden/Image/AlphaBlend
uniform sampler2D _MainTex;  // = white
uniform sampler2D _Alpha;    // = white
@pass
@fragment
void main() { color = vec4(texture(_MainTex, uv).rgb, texture(_Alpha, uv).a); }
@pass
@fragment
void main() {
    vec4 all = texture(_MainTex, uv), solid = texture(_Alpha, uv);
    // Glass in front of nothing: as opaque as it changed the picture.
    vec3 change = abs(all.rgb - solid.rgb);
    color = vec4(all.rgb, max(max(solid.a, all.a), max(change.r, max(change.g, change.b))));
}
