// A broad and a thin slanted band of light. They cross the sprite as the offset goes from 1 to -1, and are gone at both ends.
uniform vec4 _MainTex2;
uniform vec4 _TintAlpha;

vec4 Shade(vec4 color, vec2 uv)
{
    vec2 at = InSprite(uv) - 0.5;
    float across = at.x - at.y * 0.45 + _MainTex2.x;
    float bands = 1 - smoothstep(0.05, 0.13, abs(across)) + 0.7 * (1 - smoothstep(0.01, 0.04, abs(across + 0.2)));
    color.rgb = mix(color.rgb, vec3(color.a), 0.75 * bands * sin(_TintAlpha.x * 3.14159));
    return color;
}
