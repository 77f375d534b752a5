#pragma once

#include "engine/core/OrderedList.h"
#include "engine/drawing/Sprite.h"
#include "game/levels/DynamicThemeHelper.h"
#include "game/levels/LevelLife.h"
#include "game/levels/LevelPageParameters.h"
#include "game/levels/PageType.h"
#include "game/levels/PlayPageParam.h"

namespace Custom
{

struct GameEndResult;

/// Where the last popup of a level leads. An empty one leads to the kind's home, as does a popup that fails.
struct WayOn
{
    Ref<PlayPageParam> level; // to be played next: the same one again, or another
    LevelPageParameters news; // for the lobby; the page adds the kind of level
};

/// What a kind of level is like: those of the map, of a cup, of the day, a mini game. Its feature enters it, and the pages that play
/// levels ask it:
///
///     static const ListEntry challengeLevels(LevelKind::All, LevelPlayMode::Challenge, []
///     { return LevelKind{.levelSet = "002_CHALLENGE", .hasBonusTime = false, .AfterWin = ShowClearPopup}; });
///
/// Functions that are left out do nothing. docs/add-a-kind-of-level.md goes through one.
struct LevelKind
{
    static inline Handlers<LevelKind(), LevelPlayMode> All;
    static LevelKind Of(LevelPlayMode mode);

    LevelPlayMode mode{}; // filled in by Of

    /// Its levels are those of the map: a win is progress there, and the records, streaks, lessons and running events take part.
    bool isOfTheMap = false;

    // ---- where its levels are
    std::string_view levelSet = "000_NORMAL", package = "000_NORMAL"; // the folders of their files
    PageType page = PageType::Play; // plays them
    PageType home = PageType::Level; // where the player comes from, and goes back to
    std::function<std::string(const PlayPageParam&)> StageName; // in the logs; the author is added

    /// Under which number the player's fails are kept: those of the map are no other's.
    int RecordOf(int level) const { return isOfTheMap ? level : 1'000'000 * int(mode) + level; }

    // ---- what is seen and heard
    std::function<int(int level)> Number; // that players read
    int ShownNumber(int level) const { return Number ? Number(level) : level; }
    std::function<DynamicThemeHelper::Theme(int level)> Theme; // Normal without one
    std::function<Ref<Sprite>(int level)> Background; // behind the board
    std::string_view music = "bgm_play";

    // ---- what it costs
    std::function<bool()> CanPay; // or offers what is missing
    std::function<void()> Pay; // when the player begins one; what he pays with is a GameSave::Stake
    std::function<void()> GiveBack; // with a win
    LevelLife::Loss loss{"heart_broken", "EXIT_LOSES_LIFE"}; // when it has cost one

    // ---- how it is played
    std::function<int(int level)> BoosterLevel; // boosters are there as on this level of the map; without it, as on its own number
    std::function<void(const PlayPageParam&)> BeforeLoading; // chooses a companion, for instance
    std::function<int(int moves)> Moves; // that it gives, when so many are in the level's file
    bool isHard = false; // always, whatever the map says of that number
    bool hasBonusTime = true;

    // ---- its popups; whatever closes the last one, the player goes on
    std::function<Task<bool>(int level)> AskToPlay; // the one before it: true when he plays. Who asks begins the level
    using Popups = std::function<Task<WayOn>(GameEndResult, Cancellation::Token whileInLevel)>;
    Popups AfterWin, AfterLoss;
    std::function<Task<bool>()> AskToLeave; // true when he gives the level up; without it, he does

    // ---- what it counts for: written in the frame that decides it
    std::function<void(const GameEndResult&)> BookWin, BookLoss, BookQuit;
};

}
