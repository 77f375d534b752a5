/*
 * Maps each outline type to the name of a text style. Get goes through TryGetSpriteName to the one
 * table in MaterialNames, so a new Type needs a line there, or its texts are given an empty name.
 */
#include "game/ui/themes/GlobalFontMaterialData.h"

#include "game/Prelude.h"

using namespace Custom;

namespace Data
{

const std::map<GlobalFontMaterialData::Type, std::string_view>& GlobalFontMaterialData::MaterialNames()
{
    // Built on the first call and kept for the program's life. Its names are literals, so the
    // views handed out stay valid too.
    static const std::map<Type, std::string_view> names{{Type::NoOutLine, "PoetsenOne SDF Material"},
                                                        {Type::GreenOutLine, "PoetsenOne outline green"},
                                                        {Type::PurpleDeepOutLine, "PoetsenOne outline purple deep"},
                                                        {Type::GrayOutLine, "PoetsenOne outline gray"},
                                                        {Type::Blue, "PoetsenOne outline blue"},
                                                        {Type::BlueDeep, "PoetsenOne outline blue deep"},
                                                        {Type::BlackOpacity, "PoetsenOne outline booster black opacity"},
                                                        {Type::OrangeOutline, "PoetsenOne outline orange"},
                                                        {Type::BrownDeep, "PoetsenOne outline brown deep"},
                                                        {Type::GreenOutlineDeep, "PoetsenOne outline green deep"},
                                                        {Type::BlueOutline, "PoetsenOne outline blue"},
                                                        {Type::PinkOutline, "PoetsenOne outline b11c3a"}};
    return names;
}

// Despite its name, it finds a text style: GrayOutLine gives "PoetsenOne outline gray". Blue and
// BlueOutline share one style, so a style can't be turned back into a single type.
std::optional<std::string_view> GlobalFontMaterialData::TryGetSpriteName(Type type)
{
    const auto found = MaterialNames().find(type);
    return found == MaterialNames().end() ? std::nullopt : std::optional(found->second);
}

std::string_view GlobalFontMaterialData::Get(Type type)
{
    // For callers that want a name without checking. Those that can do without one use
    // TryGetSpriteName, which logs nothing.
    const std::optional<std::string_view> name = TryGetSpriteName(type);
    if (!name) Q7NLogger::LogError("(TryGetSpriteName) spriteName 을 MaterialNames 에 추가 필요");
    return name.value_or("");
}

}
