#pragma once

#include "game/ui/Popup.h"

/// On the first visit to an event's screen: the way to its rules. The button there calls UITutorial::SetTrigger with the screen's name.
Task<> PointAtRules(BasePopupHandler& screen, Node& button, std::string words, Vector2 wordsAt, std::function<void()> whenKnown,
                    bool allowedToTouchOtherPlace = true);
