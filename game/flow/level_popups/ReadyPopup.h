#pragma once

#include "game/flow/level_popups/PlayButtonResult.h"
#include "game/ui/Popup.h"

/// Stands before a level, whose number it takes.
class ReadyPopup : public Popup<int, PlayButtonResult>
{
    DESCRIBE(ReadyPopup, BasePopupHandler, levelText, OnClickPlay)

public:
    void OnWillEnter() override;
    void OnClickPlay() { Close({true, Param()}); }
    std::vector<Sample> Samples() const override { return {12}; }

private:
    Engine::Weak<Engine::Text> levelText;
};
