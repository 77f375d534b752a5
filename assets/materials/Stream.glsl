// Soft stripes of light, one for each repeat of _StreamTex, turned by _UVRotation and as bright as _RefStrength says.
uniform vec4 _StreamTex;
uniform vec4 _UVRotation;
uniform vec4 _RefStrength;

vec4 Shade(vec4 color, vec2 uv)
{
    float sine = sin(_UVRotation.x), cosine = cos(_UVRotation.x);
    vec2 at = (mat2(cosine, sine, -sine, cosine) * (InSprite(uv) - 0.5) + 0.5) * _StreamTex.zw + _StreamTex.xy;
    float stripe = 1 - smoothstep(0.05, 0.25, abs(fract(at.x + at.y) - 0.5));
    color.rgb = mix(color.rgb, vec3(color.a), stripe * _RefStrength.x);
    return color;
}
