#include "engine/core/DateTime.h"
#include "foundation/logging/Debugger.h"
#include "foundation/records/DocumentJsonSerializer.h"
#include "foundation/records/MemoryRecorder.h"

using Q7NPlatform::Diagnostics::Debugger;
using namespace Engine;

namespace Q7NModule::Recorder
{

namespace
{

constexpr std::string_view dateFormat = "yyyy-MM-dd HH:mm:ss";

/// A whole number or float out of what another type holds. Throws when there is none in it.
double NumberOf(const AnyValue& value)
{
    const Json json = value.ToJson();
    if (json.is_bool()) return json.get_bool();
    double number = 0;
    if (json.is_number()) number = json.to_number<double>();
    else if (!json.is_string() || !FromText(number, json.get_string())) throw std::invalid_argument("the value is no number");
    return number;
}

int WholeNumberOf(const AnyValue& value)
{
    const double number = std::nearbyint(NumberOf(value));
    if (!(number >= INT_MIN && number <= INT_MAX)) throw std::out_of_range("the number is too large");
    return int(number);
}

}

Json AnyValue::ToJson() const
{
    if (Is<DateTime>()) return boost::json::string(As<DateTime>().ToString("yyyy-MM-ddTHH:mm:ss"));
    if (!type->toJson) throw JsonError(fmt::format("{} has no JSON form", type->type.name()));
    return type->toJson(value.get());
}

}
