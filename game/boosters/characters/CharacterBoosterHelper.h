#pragma once

#include "game/boosters/characters/CharacterBoosterData.h"
#include "game/levels/GameEndResult.h"

class CharacterBoosterController;
struct CharacterBoosterGameSaveData;

namespace Engine
{
class Node;
}

namespace Custom
{
class CharacterBoosterHandler;
class CustomCheckCharacterBoosterStep;
}

/// The character who comes along into a level. He collects pieces; when his gauge is full he throws boosters onto the board at the end
/// of the move, and begins anew. Levels count from 1.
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

    /// Who stands beside the board; after a level, who stood there. The first one, before there is any character.
    static CharacterIndex Companion() { return companion; }

    static void SelectBoosterOnSolver(int level, Custom::LevelPlayMode mode = {}); // only for testers

    // ---- in a level: CharacterBoosterHelperInLevel.cpp

    /// Each character's setting of the level says that it is there; then the chosen one begins, unless he is still locked.
    static void SetBoosterSetting(Gildrake::BoosterGlobalSetting& setting);
    static void Initialize(Gildrake::IPlayGameController& playController);

    static bool IsActivated();
    static int CreatedBoosterCount(); // how often he has thrown
    static int CollectedMissionBlockCount();
    static int CurrentRemainedMissionCount();
    static int MaxMissionGoal();

    static bool IsBoosterMission(const Gildrake::Entity& entity); // it fills his gauge
    static void OnDestroyEntity(const Gildrake::Entity& entity);
    static void AddBooster(); // hands his pieces to the board's step
    static bool NeedCheck(); // they wait there
    static Task<> OnUseBooster(Gildrake::IPlayGameController& playController); // ends when they leave his hand
    static void OnAfterBoosterStep();

    // His figure beside the board. Without one these do nothing.
    static void SetView(Custom::CharacterBoosterHandler& handler);
    static void UpdateView();
    static void OnChangeAllowedMove(int remainMove, const Gildrake::IPlayGameController& playController);
    static void OnMergeSpecial();
    static void OnGameFail();
    static void OnStartTutorial();
    static void OnEndTutorial();
    static Ptr<Node> GetMissionGoalTransform();
    static Ptr<Node> GetThrowStartTransform();

    /// A great win is a dance with two friends. After the others he only cheers where he stands, or every win would be the same.
    /// Then he helps no more.
    static Task<> OnLevelClear(bool isGreat);
    static void OnEndGame(const Custom::GameEndResult& result);
    /// Only of a player who has the master. The postfix says how he paid.
    static void SendContinueLog(const Custom::GameEndResult& result, bool successContinue, std::string_view postfix);
    static void SendClearLog(const Custom::GameEndResult& result, const Gildrake::IPlayGameController& playController);

    static CharacterBoosterGameSaveData SaveData();
    /// Before the restored level's settings are initialised: the next Initialize goes on from here.
    static void OnRecoverController(const CharacterBoosterGameSaveData& saved);
    static void OnRecoverView() { UpdateView(); }

private:
    static inline CharacterIndex selectedBoosterIndex{0}, companion{0};
};
