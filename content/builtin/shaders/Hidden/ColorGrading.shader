// Looks every colour up in a strip of 32 slices (512 x 16): red to the right inside a slice, green up, blue from slice to
// slice. "_vPixelSize" is one pixel of the strip in x and y, and half a one in z and w.
@name Hidden/ColorGrading
uniform sampler2D _MainTex;   // = white
uniform sampler2D _LutTex;    // = white
uniform vec4 _vPixelSize;     // = 0.001953125 0.0625 0.0009765625 0.03125
@pass
@fragment
vec3 Slice(vec3 source, float slice) {
    vec2 inside = vec2(source.r * 15.0 + slice * 16.0, source.g * 15.0) * _vPixelSize.xy + _vPixelSize.zw;
    return textureLod(_LutTex, inside, 0.0).rgb;
}
void main() {
    vec4 source = clamp(texture(_MainTex, uv), 0.0, 1.0);
    float blue = source.b * 31.0, low = floor(blue);
    color = vec4(mix(Slice(source.rgb, low), Slice(source.rgb, min(low + 1.0, 31.0)), blue - low), source.a);
}
