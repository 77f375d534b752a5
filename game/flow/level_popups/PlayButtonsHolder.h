#pragma once

#include "engine/core/DateTime.h"
#include "game/levels/PlayPageParam.h"
#include "game/ui/buttons/ButtonColorChanger.h"

/// What a ready popup answers.
struct PlayButtonResult
{
    bool goToLevel = false;
    int levelIndex = 0;
};

/// The buttons of a ready popup that start its level: a plain one and, after some failures, one that earns help with a video first.
class PlayButtonsHolder : public Component
{
    DESCRIBE(PlayButtonsHolder, Component, playButtons, videoFreeBoosterButton, videoAddMovesButton, normalRoot, videoRoot)

public:
    static DateTime LastShownVideoTime();

    void InitPlayButtons(int levelIndex, Custom::LevelPlayMode kind, std::function<void()> onClickOnDisable, bool showVideoRoot = false);
    /// Grey buttons can still be pressed, and call onClickOnDisable.
    void SetButtonActivation(bool setActive);
    /// Closes its popup with the player's choice.
    Task<> QuitPopup(bool goToLevel);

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

    std::vector<Weak<ButtonColorChanger>> playButtons;
    Weak<ButtonColorChanger> videoFreeBoosterButton, videoAddMovesButton;
    Weak<Node> normalRoot, videoRoot;

    int levelIndex = 0;
    bool shownVideo = false;
    std::function<void()> onClickOnDisable;
    Custom::LevelPlayMode kind{};
};
