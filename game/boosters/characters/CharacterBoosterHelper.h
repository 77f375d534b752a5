#pragma once

#include "game/boosters/characters/CharacterBoosterData.h"
#include "game/data/PlayPageParam.h"

/// The character who comes along into a level. Levels count from 1.
class CharacterBoosterHelper
{
public:
    // ---- who may come: CharacterBoosterHelper.cpp

    static int InitialUnlockLevel() { return CharacterBoosterData::UnlockLevelByIndex().begin()->second; }
    static int GetUnlockLevel(CharacterIndex index); // the one whose clear brings him; -1 for who is no character
    static bool IsUnlock(CharacterIndex index, int level) { return GetUnlockLevel(index) < level; }
    static std::optional<CharacterIndex> IsPlayerOnUnlockLevel(int clearedLevel); // whom its clear brings
    static bool IsPlayable(CharacterIndex index, int level);
    static bool HaveEverSeenUnlockTutorial(CharacterIndex index) { return CharacterBoosterData::HasShownUnlockTutorial(index); }
    static void OnShowUnlockTutorial(CharacterIndex index) { CharacterBoosterData::SetUnlockTutorialShown(index, true); }

    /// From the assets, or else by chance. He may still be locked.
    static CharacterIndex GetRecommendIndex(int level, Custom::LevelPlayMode mode);
    /// From the board, for those who make levels; -1 before there is any character.
    static CharacterIndex CalculateRecommendBoosterIndex(const Gildrake::IGameController& controller, int level, bool isEventLevel);

    /// The choice stands until the next one, from level to level.
    static CharacterIndex SelectedBoosterIndex() { return selectedBoosterIndex; }
    static void SelectBooster(CharacterIndex index) { selectedBoosterIndex = index; }

    static inline int BoosterIndexOnSolver = -1; // or the recommended one
    static void SelectBoosterOnSolver(int level); // only for testers

private:
    static inline CharacterIndex selectedBoosterIndex{0};
};
