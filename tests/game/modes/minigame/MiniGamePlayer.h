#pragma once

#include "game/modes/minigame/MiniGamePage.h"
#include "tests/GameTest.h"
#include "ui_framework/pages/PageManager.h"

/// Plays the mini game on the screen, in a script of a GameTest.
struct MiniGamePlayer
{
    static MiniGamePage& Page() { return *Q7NModule::Thimbrel::PageManager::CurrentPage().As<MiniGamePage>(); }
    static bool IsReady()
    {
        return Page().GameView().IsInitialized() && Page().Controller()->GetCurrentStateIndex() == Gildrake::GameStateIndex::READY;
    }
    /// By the moves that the hint would show, with all the time in the world. The moves that it took.
    static int PlayUntil(const std::function<bool()>& isDone)
    {
        int moves = 0;
        for (; !isDone() && moves < 150; ++moves)
        {
            GameTest::WaitUntil([&] { return isDone() || IsReady(); });
            if (isDone()) break;
            Page().Controller()->AddSeconds(30 - Page().Controller()->SecondsLeft());
            const Engine::Ref<Gildrake::IInteraction> best = Page().Controller()->GetBestInteraction();
            Page().Controller()->HandleUserInput(best->InputTiles());
            GameTest::Step(5);
        }
        return moves;
    }
};
