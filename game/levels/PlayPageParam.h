#pragma once

#include "game/Prelude.h"

namespace Custom
{

/// The kind of a level. Saved games store it as this number.
enum class LevelPlayMode : int { Normal, DailyEvent, Challenge, MiniGame, MiniGame2 };
DESCRIBE_ENUM(LevelPlayMode, Normal, DailyEvent, Challenge, MiniGame, MiniGame2)

/// Which level a page is to play, and for whom.
class PlayPageParam : public Object
{
public:
    /// An ordinary level, ready to be played; empty when there is none of this number.
    static Ref<PlayPageParam> OfLevel(int oneBasedLevelIndex);

    int oneBasedLevelIndex = 0;
    std::string levelString; // the level as JSON, where there are no bytes
    std::optional<std::string> levelBytes; // of the level's file, or what was saved of an interrupted level
    bool fromEdit = false;
    bool isSolver = false;
    bool isScreenShot = false;
    bool isRecovery = false; // an interrupted level goes on
    Custom::LevelPlayMode LevelPlayMode{};
};

}
