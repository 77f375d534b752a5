#pragma once

#include "engine/core/Vector.h"
#include "engine/resources/Resources.h"

namespace Engine
{

/// Whether a renderer shows itself only inside or only outside the sprite masks. Without any mask in its screen, all of it shows.
NAMED_ENUM(MaskUse, None, Inside, Outside)

/// How a renderer looks beyond its colour: a text file below assets/materials of lines such as "mask Inside", "saturation 0".
/// These properties come at no cost, all others are for who asks for them: a text for "outlineWidth", a shader for its uniforms.
///     mask        None, Inside, Outside
///     additive    0 to 1: adds its light to what is behind
///     saturation  0 (grey) to 1
///     flash       0 to 1 (all white)
///     shader      a file beside it with `vec4 Shade(vec4 color, vec2 uv)`; draws by itself.
///                 `InSprite(uv)` goes from 0 to 1 across the sprite; `time` counts seconds
class Material final : public Asset
{
public:
    static constexpr std::string_view Endings[] = {".material"};
    static Ref<Material> Read(std::string text, const std::string& path);

    /// Empty, and said once, when there is none.
    static Ref<Material> Named(std::string_view name);
    static Ref<Material> Create(std::string name);
    Ref<Material> Copy() const;

    const std::string& Name() const { return name; }

    MaskUse Mask() const { return mask; }
    void SetMask(MaskUse value) { mask = value; }
    float Additive() const { return additive; }
    float Saturation() const { return saturation; }
    float Flash() const { return flash; }
    const std::string& Shader() const { return shader; }

    Color GetColor(std::string_view property, Color otherwise = {}) const;
    void Set(std::string_view property, float value) { Set(property, Color(value, value, value, value)); }
    void Set(std::string_view property, Color value);

    /// A pattern's property has four numbers: by how much it is shifted, and how often it is repeated.
    void SetOffset(std::string_view property, Vector2 offset);
    void SetTiling(std::string_view property, Vector2 tiling);

    struct Property
    {
        std::string name;
        Color value;
    };
    const std::vector<Property>& Properties() const { return properties; }

private:
    std::string name, shader;
    MaskUse mask = MaskUse::None;
    float additive = 0, saturation = 1, flash = 0;
    std::vector<Property> properties;
};

}
