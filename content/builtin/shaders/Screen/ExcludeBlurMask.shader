// Draws white what the radial blur must leave alone. A replacement shader, chosen by the tag "ExcludeBlurMask".
@name Screen/ExcludeBlurMask
@tag ExcludeBlurMask Car
@depthwrite off
@depthoffset 1
@pass
@fragment
void main() { color = vec4(1.0); }
