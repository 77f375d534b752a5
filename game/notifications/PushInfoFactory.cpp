/*
 * Builds a notification from a key and a time. Each public way in leads to the Create that takes a
 * string, which looks up title and description, makes the replacements and lets CreateInternal
 * check the result.
 */
#include "game/notifications/PushInfoFactory.h"

#include "foundation/localization/LocalizationHelper.h"
#include "foundation/utility/EnumerableExtension.h"
#include "foundation/utility/StringExtension.h"
#include "game/analytics/LogHelper.h"

using Q7NModule::PushCenter::PushInfo;

PushInfo PushInfoFactory::Create(const std::string& key, DateTime time, const Replacements& replaceTextDic)
{
    // Replacements work on each other's results: a to b, then b to c, turns "a" into "c". A
    // missing text stays empty, which CreateInternal relies on.
    const auto textOf = [&](const std::string& textKey)
    {
        std::string text = LocalizationHelper::GetString(textKey, "");
        for (const auto& [from, to] : replaceTextDic) text = Q7NModule::Utility::Replace(std::move(text), from, to);
        return text;
    };
    return Guard([&] { return CreateInternal(key, textOf(GetTitleKey(key)), textOf(GetDescriptionKey(key)), time); });
}

PushInfo PushInfoFactory::Create(PushMessageKey key, DateTime time, const Replacements& replaceTextDic)
{
    return Create(NameOf(key), time, replaceTextDic);
}

PushInfo PushInfoFactory::CreateAnyOf(std::initializer_list<PushMessageKey> keys, DateTime time)
{
    return Create(Q7NModule::Utility::PickRandom(keys), time);
}

PushInfo PushInfoFactory::CreateInternal(const std::string& key, std::string title, std::string desc, DateTime dateTime)
{
    // Only the description is required. An empty title is passed on as no title.
    if (desc.empty())
    {
        LogHelper::SendAssertLog("PushInfoFactory.CreateInternal", key + " is not localized!");
        return {};
    }
    return {key, title.empty() ? std::nullopt : std::optional(std::move(title)), std::move(desc), dateTime};
}
