#pragma once

#include "game/play/GameEndResult.h"
#include "game/ui/Popup.h"

namespace Custom
{

/// What the popups after a level share.
class LevelEndPopup : public Popup<GameEndResult>
{
    DESCRIBE(LevelEndPopup, BasePopupHandler, levelText, OnClickReplay)

public:
    void OnWillEnter() override;
    void HandleEscapeKey() override {} // the level is over: there is nothing behind it
    void OnClickReplay();
    std::vector<Sample> Samples() const override;

protected:
    int LevelIndex() const { return Param().playPageParam->oneBasedLevelIndex; }

private:
    Weak<Text> levelText;
};

/// The level is cleared, and the next one waits.
class ClearPopup : public LevelEndPopup
{
    DESCRIBE(ClearPopup, LevelEndPopup, coinText, OnClickNext)

public:
    void OnWillEnter() override;
    void OnClickNext();

private:
    Weak<Text> coinText;
};

class FailPopup : public LevelEndPopup
{
    DESCRIBE(FailPopup, LevelEndPopup, reasonText)

public:
    void OnWillEnter() override;

private:
    Weak<Text> reasonText;
};

/// Says for a moment why the level is over.
class OutOfMoveRibbonPopup : public Popup<GameEndReason>
{
    DESCRIBE(OutOfMoveRibbonPopup, BasePopupHandler, reasonText)

public:
    void OnWillEnter() override;
    void OnDidEnter() override;
    void HandleEscapeKey() override {}
    std::vector<Sample> Samples() const override { return {GameEndReason::MOVE, GameEndReason::TIME_BOMB}; }

private:
    Task<> CloseSoon();
    Weak<Text> reasonText;
};

}
