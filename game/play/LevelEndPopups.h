#pragma once

#include "game/play/GameEndResult.h"
#include "game/ui/BasePopupHandler.h"

namespace Custom
{

/// What the popups after a level share: they open with its GameEndResult.
class LevelEndPopup : public BasePopupHandler
{
    DESCRIBE(LevelEndPopup, BasePopupHandler, levelText, OnClickReplay)

public:
    void OnWillEnter(const std::any& param) override;
    void HandleEscapeKey() override {} // the level is over: there is nothing behind it
    void OnClickReplay();

protected:
    int LevelIndex() const { return result.playPageParam->oneBasedLevelIndex; }
    const GameEndResult& Result() const { return result; }

private:
    Weak<Text> levelText;
    GameEndResult result;
};

/// The level is cleared, and the next one waits.
class ClearPopup : public LevelEndPopup
{
    DESCRIBE(ClearPopup, LevelEndPopup, coinText, OnClickNext)

public:
    void OnWillEnter(const std::any& param) override;
    void OnClickNext();

private:
    Weak<Text> coinText;
};

class FailPopup : public LevelEndPopup
{
    DESCRIBE(FailPopup, LevelEndPopup, reasonText)

public:
    void OnWillEnter(const std::any& param) override;

private:
    Weak<Text> reasonText;
};

/// Says for a moment why the level is over. It opens with the GameEndReason.
class OutOfMoveRibbonPopup : public BasePopupHandler
{
    DESCRIBE(OutOfMoveRibbonPopup, BasePopupHandler, reasonText)

public:
    void OnWillEnter(const std::any& param) override;
    void OnDidEnter(const std::any& param) override;
    void HandleEscapeKey() override {}

private:
    Task<> CloseSoon();
    Weak<Text> reasonText;
};

}
