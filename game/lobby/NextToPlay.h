#pragma once

#include "engine/core/Event.h"
#include "engine/core/OrderedList.h"
#include "game/levels/DynamicThemeHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayPageParam.h"

/// What the lobby's button offers in place of the next level. The loading screen follows the theme.
///     static const ListEntry comesNext(NextToPlay::Choices, 10, []() -> std::optional<NextToPlay> { … });
/// Whoever changes his answer while the lobby is shown calls NextToPlay::Changed().
struct NextToPlay
{
    DynamicThemeHelper::Theme theme;
    std::string label; // in the player's language
    std::function<void()> open; // its ready popup
    std::string place = {}; // what is written above the button; without one, the name of the episode

    static inline OrderedList<std::optional<NextToPlay>()> Choices; // the first who answers has the button

    [[clang::no_destroy]] static inline Event<> Changed;

    static void ShowReadyPopupAtIcon(); // what the icons and popups of features open with their "Play"
    /// Opens what comes before whatever is next. False when the map is played through.
    static bool Open();
    /// Asks the player before a level, as soon as no other popup is open, and begins it if he wants to.
    static Task<> Ask(Custom::LevelPlayMode kind, int level);

    /// Who has the whole map for a while, and not only the time between two levels, names the template of the place that stands behind the
    /// lobby meanwhile.
    static inline OrderedList<const char*()> Backdrops;
    static bool IsMapTaken() { return Backdrops.FirstAnswer(); }

    // For the player who has cleared every level.
    static inline OrderedList<bool()> CanStartAfterLastLevel; // something can begin, so he is not told to wait for more
    static inline OrderedList<std::function<void()>()> AfterLastLevel; // opens what a feature's icon leads him to

    /// False when there is nothing.
    static bool OpenAfterLastLevel()
    {
        const auto open = AfterLastLevel.FirstAnswer();
        return open && Guard([&]
        {
            open();
            return true;
        });
    }

    /// On the map or behind it.
    static bool IsAnyLevelLeft()
    {
        return !LevelEpisodeData::IsAllClear() || CanStartAfterLastLevel.FirstAnswer() || AfterLastLevel.FirstAnswer();
    }
};
