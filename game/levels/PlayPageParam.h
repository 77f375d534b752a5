#pragma once

#include "game/Prelude.h"

namespace Custom
{

/// The kind of a level, which LevelKind describes. Saved games store it as this number.
NAMED_ENUM(LevelPlayMode, Normal, DailyEvent, Challenge, MiniGame, MiniGame2, MarshmallowCup, Match3D)

/// Which level a page is to play, and for whom.
class PlayPageParam : public Object
{
public:
    /// Ready to be played; empty when there is no such level.
    static Ref<PlayPageParam> Of(Custom::LevelPlayMode kind, int oneBasedLevelIndex);
    static Ref<PlayPageParam> Of(Custom::LevelPlayMode kind, int oneBasedLevelIndex, const std::string& dataSet);
    static Ref<PlayPageParam> OfLevel(int oneBasedLevelIndex) { return Of(Custom::LevelPlayMode::Normal, oneBasedLevelIndex); }

    /// From its beginning. One that was restored is read again, from the data set in force; empty when its file is missing. So is one that
    /// is drawn on, and it is empty while there is a mistake in it.
    Ref<PlayPageParam> Anew() const;

    /// The makers' runs cost and count nothing: the editor's trials, the solver's, and those for pictures.
    bool IsPlayersOwn() const { return !fromEdit && !isSolver && !isScreenShot; }
    bool LeadsToEditor() const { return fromEdit && !fromLobby; }

    int oneBasedLevelIndex = 0;
    std::string levelString; // the level as JSON, where there are no bytes
    std::optional<std::string> levelBytes; // of the level's file, or what was saved of an interrupted level
    bool fromEdit = false; // a maker's trial, which leads back to the editor
    bool fromLobby = false; // such a trial that leads back there instead
    bool hasOwnBoard = false; // the maker has drawn another one: the lessons of this number are not about it
    bool isSolver = false;
    bool isScreenShot = false;
    bool isRecovery = false; // an interrupted level goes on
    std::function<Ref<PlayPageParam>()> ReadAgain; // of a level that is drawn on while it is played
    Custom::LevelPlayMode LevelPlayMode{};
};

}
