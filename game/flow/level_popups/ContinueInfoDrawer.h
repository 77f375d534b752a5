#pragma once

#include "engine/text/Text.h"
#include "game/flow/level_popups/ContinueManager.h"

/// Writes an offer to go on: its price, its moves, and a sentence whose key the template gives. Each of them may be left out.
class ContinueInfoDrawer : public Component
{
    DESCRIBE(ContinueInfoDrawer, Component, coinCount, moveCount, desc)

public:
    /// Moves that were raised for earlier failures fly in from the effect's root, when there is one.
    void DrawData(const Custom::ContinueInfo& info, Ptr<Node> effectRoot);
    void SetSentence(std::string key) { descKey = std::move(key); } // from the next drawing on, in place of the template's

private:
    Task<> DrawDataWithAnimation(int addMove, Node& effectStart);
    void ShowMoves(int moves) { moveCount->SetText(fmt::format("+{0}", moves)); }

    Weak<Text> coinCount, moveCount, desc;
    std::string descKey;
};
