#pragma once

#include "game/levels/GameEndResult.h"
#include "game/ui/Popup.h"
#include "match3/model/IGameController.h"

class MissionsHolder;

/// A band that sweeps over the level, stays for a moment and leaves by itself. The templates build on RibbonFrame.
class RibbonPopup : public BasePopupHandler
{
    DESCRIBE(RibbonPopup, BasePopupHandler)

public:
    void OnWillEnter() override;
    void OnDidEnter() override { CloseWithDelay().Start(); }
    void OnDidLeave() override;
    bool UseBlocker() const override { return false; }
    bool UseCommonSound() const override { return false; }
    bool CanEscape() const override { return false; }

private:
    Task<> CloseWithDelay();
};

/// Says why the level is over.
class OutOfMoveRibbonPopup : public Popup<Custom::GameEndReason, Nothing, RibbonPopup>
{
    DESCRIBE(OutOfMoveRibbonPopup, RibbonPopup, reasonText)

public:
    static std::string TextOf(Custom::GameEndReason reason);

    void OnWillEnter() override;
    std::vector<Sample> Samples() const override { return {}; }

private:
    Weak<Text> reasonText;
};

/// Lists what is still to be done in a running level. A tap sends it away early.
class ReadyRibbonPopup : public Popup<Weak<Gildrake::IGameController>, Nothing, RibbonPopup>
{
    DESCRIBE(ReadyRibbonPopup, RibbonPopup, missionsHolder, OnClickSkip)

public:
    void OnWillEnter() override;
    void OnDidLeave() override;
    void OnClickSkip() { Close(); }
    std::vector<Sample> Samples() const override { return {}; }

private:
    Weak<MissionsHolder> missionsHolder;
};
