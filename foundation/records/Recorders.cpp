/*
 * Reads and writes typed records in the persistent store, in memory and through a cache, and turns
 * whole documents into JSON and back. A value travels as an AnyValue, and the type of the default
 * tells Read what to look for. When the store or the memory cannot supply that type, Read logs it
 * and answers the default. The serializer uses only GetKeys, Get and Set, so it works with any
 * IDocument.
 */
#include "foundation/logging/Debugger.h"
#include "foundation/records/DocumentJsonSerializer.h"
#include "foundation/records/MemoryRecorder.h"
#include "foundation/utility/DateTimeExtension.h"

using Q7NPlatform::Diagnostics::Debugger;
using namespace Engine;
using namespace Q7NModule::Utility;

namespace Q7NModule::Recorder
{

namespace
{

/// The number that lies in a value of another type. Throws when there is none.
double NumberOf(const AnyValue& value)
{
    // By way of JSON the types need not be listed one by one: true gives 1, and the text "12"
    // gives 12.
    const Json json = value.ToJson();
    if (json.is_bool()) return json.get_bool();
    if (json.is_number()) return json.to_number<double>();
    double number = 0;
    if (!json.is_string() || !FromText(number, json.get_string())) throw std::invalid_argument("it holds no number");
    return number;
}

int WholeNumberOf(const AnyValue& value)
{
    // Rounds instead of cutting off, so 2.6 gives 3. In the usual rounding mode halves go to the
    // even neighbour: 2.5 gives 2 and 3.5 gives 4.
    const double number = std::nearbyint(NumberOf(value));
    // Put as a negated range because every comparison with NaN is false, so NaN is refused too.
    // Converting a number outside the range to int would be undefined.
    if (!(number >= INT_MIN && number <= INT_MAX)) throw std::out_of_range("its number is too large");
    return int(number);
}

/// An entry of the store whatever its kind is; a text may be JSON or just a text.
Json EntryOf(const Store& store, std::string_view key)
{
    // The kind of an entry is found by asking with two defaults. A stored 7 answers 7 both times;
    // an entry that is no int answers 0 and then 1, and the search goes on with float and then
    // text.
    if (const int number = store.GetInt(key, 0); number == store.GetInt(key, 1)) return number;
    if (const float number = store.GetFloat(key, 0); number == store.GetFloat(key, 1)) return ShortDouble(number);
    const std::string text = store.GetString(key);
    try
    {
        // The text [1,2] comes back as an array, while hello does not parse and comes back as a
        // JSON string.
        return ParseJson(text);
    }
    catch (const JsonError&)
    {
        return boost::json::string(text);
    }
}

}

Json AnyValue::ToJson() const
{
    // This form ends at whole seconds. PlayerPrefsRecorder::Write does not come by here with a
    // date but uses ToExactString.
    if (Is<DateTime>()) return boost::json::string(As<DateTime>().ToString("yyyy-MM-ddTHH:mm:ss"));
    if (!type->toJson) throw JsonError(fmt::format("{} has no JSON form", FullName(type->type)));
    return type->toJson(value.get());
}

AnyValue AnyValue::FromJson(const Json& json) const
{
    if (!type->fromJson) throw JsonError(fmt::format("{} has no JSON form", FullName(type->type)));
    // A new object is filled, because copies of this AnyValue share the old one. If fromJson
    // throws, the half-filled object is simply dropped.
    AnyValue read(make(), *type, make);
    type->fromJson(read.value.get(), json);
    return read;
}

AnyValue PlayerPrefsRecorder::Read(std::string_view key, const AnyValue& defaultValue)
{
    try
    {
        if (defaultValue.Is<int>()) return AnyValue::Of(store.GetInt(key, defaultValue.As<int>()));
        // A boolean lies in the store as 0 or 1, and any other number reads as false.
        if (defaultValue.Is<bool>()) return AnyValue::Of(store.GetInt(key, defaultValue.As<bool>()) == 1);
        if (defaultValue.Is<float>()) return AnyValue::Of(store.GetFloat(key, defaultValue.As<float>()));
        if (defaultValue.Is<std::string>()) return AnyValue::Of(store.GetString(key, defaultValue.As<std::string>()));
        if (defaultValue.Is<DateTime>()) return AnyValue::Of(ToExactDateTime(store.GetString(key)));
        // Has to stand before the general case below, which would look only for a text and miss
        // entries that are numbers.
        if (defaultValue.Is<Json>()) return AnyValue::Of(EntryOf(store, key));
        // Here the default lends only its type; its value is used when parsing or converting
        // throws.
        return defaultValue.FromJson(ParseJson(store.GetString(key)));
    }
    catch (const std::exception&)
    {
        Debugger::Verbose("PlayerPrefsRecorder.Get: Invalid Type. {}", FullName(defaultValue.Type().type));
        return defaultValue;
    }
}

bool PlayerPrefsRecorder::Write(std::string_view key, const AnyValue& value)
{
    try
    {
        if (value.Is<int>()) store.SetInt(key, value.As<int>());
        else if (value.Is<bool>()) store.SetInt(key, value.As<bool>());
        else if (value.Is<float>()) store.SetFloat(key, value.As<float>());
        else if (value.Is<std::string>()) store.SetString(key, value.As<std::string>());
        else if (value.Is<DateTime>()) store.SetString(key, ToExactString(value.As<DateTime>()));
        else store.SetString(key, WriteJson(value.ToJson()));
        return true;
    }
    catch (const std::exception&)
    {
        Debugger::Verbose("PlayerPrefsRecorder.Set: Invalid Type. {}", FullName(value.Type().type));
        return false;
    }
}

PlayerPrefsDocument::PlayerPrefsDocument(std::string_view prefix, Store& store)
    : PlayerPrefsRecorder(store), keysKey(fmt::format("{}PlayerPrefsDocument_Keys", prefix)),
      versionKey(fmt::format("{}PlayerPrefsDocument_Version", prefix))
{}

std::vector<std::string>& PlayerPrefsDocument::Keys()
{
    // Loaded at the first use and held from then on. Get leads to Read, which does not ask for the
    // keys, so this cannot call itself.
    if (!keys) keys = Get<std::vector<std::string>>(keysKey);
    return *keys;
}

bool PlayerPrefsDocument::Write(std::string_view key, const AnyValue& value)
{
    if (std::ranges::find(Keys(), key) == Keys().end()) Keys().emplace_back(key);
    // The list that SaveAll passes was copied before keysKey was entered in the line above. It is
    // therefore taken afresh, so that the stored list holds its own key from the first save on.
    return PlayerPrefsRecorder::Write(key, key == keysKey ? AnyValue::Of(Keys()) : value);
}

void PlayerPrefsDocument::SaveAll()
{
    // The version is set before the list, so its key is already on the list when that is stored.
    Set(versionKey, Version() + 1);
    Set(keysKey, Keys()); // names itself too
    PlayerPrefsRecorder::SaveAll();
}

void PlayerPrefsDocument::DeleteAll()
{
    // DeleteKey does not touch the list, so it can be walked while its records are deleted.
    for (const std::string& key : Keys()) DeleteKey(key);
    DeleteKey(versionKey);
    DeleteKey(keysKey);
    // The SaveAll of this class would write the version and the list again right after they were
    // deleted.
    PlayerPrefsRecorder::SaveAll();
}

AnyValue MemoryRecorder::Read(std::string_view key, const AnyValue& defaultValue)
{
    // Both stars need a record that exists; Get and CachingRecorder::Read ask HasKey before they
    // come here. The copy is cheap, as it shares the value.
    const AnyValue held = **records.Find(std::string(key));
    try
    {
        if (held.Type().type == defaultValue.Type().type) return held;
        // A held 2.6 is read as 3, and a text without a number throws and so gives the default.
        // Conversions lead only to int, float and Json, or start from Json: a held int that is
        // asked for as a bool also ends in the default.
        if (defaultValue.Is<int>()) return AnyValue::Of(WholeNumberOf(held));
        if (defaultValue.Is<float>()) return AnyValue::Of(float(NumberOf(held)));
        if (defaultValue.Is<Json>()) return AnyValue::Of(held.ToJson());
        if (held.Is<Json>()) return defaultValue.FromJson(held.As<Json>()); // a record of a document that was read, or it would be lost
        throw std::bad_cast();
    }
    catch (const std::exception& failure)
    {
        Debugger::Verbose("MemoryRecorder.Get: Invalid Type: {}, {}", key, failure.what());
        return defaultValue;
    }
}

bool MemoryRecorder::Write(std::string_view key, const AnyValue& value)
{
    // Takes a value of any type, even one without a JSON form; that shows only when it is asked
    // for as Json.
    records[std::string(key)] = value;
    return true;
}

std::vector<std::string> MemoryDocument::GetKeys()
{
    std::vector<std::string> keys;
    for (const auto& [key, value] : records) keys.push_back(key);
    return keys;
}

void CachingRecorder::DeleteKey(std::string_view key)
{
    // Both copies must go, because HasKey asks both recorders and would still find the one that
    // was left.
    CacheRecorder->DeleteKey(key);
    MainRecorder->DeleteKey(key);
}

void CachingRecorder::DeleteAll()
{
    CacheRecorder->DeleteAll();
    MainRecorder->DeleteAll();
}

AnyValue CachingRecorder::Read(std::string_view key, const AnyValue& defaultValue)
{
    if (CacheRecorder->HasKey(key)) return CacheRecorder->Read(key, defaultValue);
    const AnyValue value = MainRecorder->Read(key, defaultValue);
    // Kept in the type that was asked for. A later Get with another type is converted from this
    // copy and not read anew from the main recorder.
    CacheRecorder->Write(key, value);
    return value;
}

bool CachingRecorder::Write(std::string_view key, const AnyValue& value)
{
    // The main recorder comes first: a value it refuses does not reach the cache, which then keeps
    // what it held before.
    return MainRecorder->Write(key, value) && CacheRecorder->Write(key, value);
}

std::string DocumentJsonSerializer::Serialize(IDocument& document)
{
    JsonObject members;
    // A record that cannot be turned into JSON comes as the default, null, so its key still
    // appears in the text.
    for (const std::string& key : document.GetKeys()) members[key] = document.Get<Json>(key);
    return WriteJson(members);
}

Json DocumentJsonSerializer::Parse(std::string_view json)
{
    const Json members = ParseJson(json);
    // Null is let through because Deserialize answers it with an empty Ref. After this check
    // get_object can only meet an object.
    if (!members.is_null() && !members.is_object()) throw JsonError("a document is a JSON object");
    return members;
}

void DocumentJsonSerializer::SetJson(IDocument& document, std::string_view key, const Json& value)
{
    // Simple kinds are unwrapped, so that the recorder gets a bool or a text and not a Json, and a
    // later Get of that type matches without conversion.
    switch (value.kind())
    {
    case boost::json::kind::bool_: document.Set(key, value.get_bool()); break;
    // Held as a 64-bit number, so in a MemoryDocument a Get of int goes through WholeNumberOf,
    // which refuses what does not fit.
    case boost::json::kind::int64: document.Set(key, value.get_int64()); break;
    case boost::json::kind::double_: document.Set(key, value.get_double()); break;
    case boost::json::kind::string: document.Set(key, std::string(value.get_string())); break;
    // Arrays, objects, null and whole numbers beyond int64 stay Json; MemoryRecorder::Read
    // converts them once their type is known from the default.
    default: document.Set(key, value);
    }
}

}
