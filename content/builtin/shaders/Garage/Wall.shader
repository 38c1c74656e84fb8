// Everything in a room that stands still: its light lies in the vertices' colours.
@name Garage/Wall
@tag RenderType Opaque
uniform vec4 _Color;  // = 1 1 1 1
@pass
@fragment
void main() { color = vec4(tint.rgb * _Color.rgb, 1.0); }
