#pragma once

#include "engine/core/OrderedList.h"
#include "game/levels/DynamicThemeHelper.h"

/// What the lobby's button offers in place of the next level. The loading screen follows the theme.
///     static const ListEntry comesNext(NextToPlay::Choices, NextToPlay::Place::MiniGame, []() -> std::optional<NextToPlay> { … });
/// Whoever changes his answer while the lobby is shown calls LevelPage::RedrawPlayButton().
struct NextToPlay
{
    DynamicThemeHelper::Theme theme;
    std::string label; // in the player's language
    std::function<void()> open; // its ready popup
    std::string place = {}; // what is written above the button; without one, the name of the episode

    /// The first who answers has the button. All but the cup stand between two levels; the cup has the whole map while it answers.
    enum class Place { MiniGame, MiniGame2, ChallengeLevel, MarshmallowCup };
    static inline Engine::Handlers<std::optional<NextToPlay>(), Place> Choices;

    static bool IsCupOn() { return Choices.Call(Place::MarshmallowCup).value_or(std::nullopt).has_value(); }

    /// For the player who has cleared every level: whether something can begin, so that he is not told to wait for more; and what a
    /// feature's icon opens for him, true when it has opened something.
    static inline Engine::OrderedList<bool()> CanStartAfterLastLevel, OpenAfterLastLevel;
};
