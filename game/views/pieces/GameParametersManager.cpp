#include "game/views/pieces/GameParametersManager.h"

namespace Custom
{

Json WriteOwnJson(const CurveSetting& curve)
{
    std::string text;
    for (const Curve::Key& key : curve.Keys())
        text += fmt::format("{}{} {} {} {}", text.empty() ? "" : ", ", key.time, key.value, key.inTangent, key.outTangent);
    return boost::json::string(text);
}

void ReadOwnJson(CurveSetting& curve, const Json& json)
{
    std::string text;
    FromJson(text, json);
    Curve read;
    if (!FromText(read, text)) throw JsonError(fmt::format("\"{}\" is no curve", text));
    static_cast<Curve&>(curve) = std::move(read);
}

}
