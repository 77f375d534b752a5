/*
 * Answers whether a key is met for the first time, from a flag in the player's store or from a set
 * in memory, and runs an action only then.
 */
#include "game/data/OnlyOnce.h"

#include "game/data/PlayerPrefsHelper.h"
#include "game/Prelude.h"

// Calling an empty std::function would throw, so it is skipped and counts as success.
static bool Succeeds(const std::function<void()>& action)
{
    return Guard([&]
    {
        if (action) action();
        return true;
    });
}

bool OnlyOnce::IsOnlyOnce(std::string_view key)
{
    // Asking spends the key: a second call gives false even if the caller did nothing after the
    // first.
    if (PlayerPrefsHelper::GetBool(key)) return false;
    PlayerPrefsHelper::SetBool(key, true);
    return true;
}

bool OnlyOnce::DoOnlyOnce(std::string_view key, const std::function<void()>& action)
{
    const bool isFirst = IsOnlyOnce(key);
    Q7NLogger::Log("{}{}", isFirst ? "It's first time! : " : "It's already did : ", key);
    return isFirst && Succeeds(action);
}

bool OnlyOnce::DoOnlyOnceThisSession(std::string_view key, const std::function<void()>& action)
{
    static std::set<std::string, std::less<>> didThisSessionKeys;
    // The second part of emplace's result is true only if the key was not in the set yet.
    const bool isFirst = didThisSessionKeys.emplace(key).second;
    Q7NLogger::Log("{}{}", isFirst ? "It's first time in this session! : " : "It's already did int this session. : ", key);
    return isFirst && Succeeds(action);
}
