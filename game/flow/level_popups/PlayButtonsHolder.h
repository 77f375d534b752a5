#pragma once

#include "engine/core/DateTime.h"
#include "game/levels/PlayPageParam.h"
#include "game/ui/buttons/ButtonColorChanger.h"

/// The buttons of a ready popup that start its level: a plain one and, after some failures, one that earns help with a video first.
class PlayButtonsHolder : public Engine::Component
{
    DESCRIBE(PlayButtonsHolder, Engine::Component, playButtons, videoFreeBoosterButton, videoAddMovesButton, normalRoot, videoRoot)

public:
    static Engine::DateTime LastShownVideoTime();

    void InitPlayButtons(int levelIndex, Custom::LevelPlayMode kind, std::function<void()> onClickOnDisable, bool showVideoRoot = false);
    /// Grey buttons can still be pressed, and call onClickOnDisable.
    void SetButtonActivation(bool setActive);
    /// In the lobby it starts the level itself; elsewhere it closes its popup with the player's choice.
    Engine::Task<> QuitPopup(bool goToLevel);

private:
    std::string Zone() const;
    int Record() const; // of its fails
    bool CheckHasHeart() const;
    void OnClickPlay();
    void OnClickVideoFreeBooster();
    void OnClickVideoAddMoves();
    void OnClickOnDisable();
    void PlayAfterVideo(std::function<void()> grant);
    void OnShowVideo();

    std::vector<Engine::Weak<ButtonColorChanger>> playButtons;
    Engine::Weak<ButtonColorChanger> videoFreeBoosterButton, videoAddMovesButton;
    Engine::Weak<Engine::Node> normalRoot, videoRoot;

    int levelIndex = 0;
    bool shownVideo = false;
    std::function<void()> onClickOnDisable;
    Custom::LevelPlayMode kind{};
};
