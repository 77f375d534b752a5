#pragma once

#include "engine/core/Describe.h"

namespace Data
{

/// The outlines that code gives a text. Each is a style that leaves the text's size alone:
///     label.SetStyle(GlobalFontMaterialData::Get(GlobalFontMaterialData::Type::GrayOutLine));
struct GlobalFontMaterialData
{
    NAMED_MEMBER_ENUM(Type, NoOutLine, GreenOutLine, PurpleDeepOutLine, GrayOutLine, Blue, BlueDeep, BlackOpacity, OrangeOutline, BrownDeep,
                      GreenOutlineDeep, BlueOutline, PinkOutline)

    static const std::map<Type, std::string_view>& MaterialNames();
    static std::optional<std::string_view> TryGetSpriteName(Type type);
    static std::string_view Get(Type type); // empty, and logged, for a type without a name
};

}
