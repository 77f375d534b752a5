#pragma once

#include "game/levels/InterruptedLevel.h"

namespace GameSave
{

/// Keeps the level that is played in the player's store, so that it goes on at the next start if the program ends in the middle of it.
/// Each level has a manager of its own. A capture is written at once: it shares its frame's transaction with what paid for it.
class GameSaveManager : public Object
{
public:
    static constexpr std::string_view SaveKey = "GameSave";

    // ---- in a level
    static Ptr<GameSaveManager> Current();
    static bool CanSave(const Gildrake::IPlayGameController& playGameController);
    void Serialize(Gildrake::IPlayGameController& controller); // one that fails leaves the save before it
    // These tell the log whether this level would go on.
    static void OnApplicationPause(const Gildrake::IPlayGameController& controller);
    static void OnApplicationQuit(const Gildrake::IPlayGameController& controller) { OnApplicationPause(controller); }
    void KeepContinues(); // in the save that there is: while the level waits for an answer, its board stays as it was captured
    void OnCompleteRecoverGame(); // the level has started: nothing waits to be restored any more
    void OnEndGame(); // and it captures no more

    // ---- at the start
    static void OnLoading();
    static GameSaveData Read(std::string_view bytes); // throws unless they hold a level
    /// The saved level will not be played.
    static void Discard();

    /// While one lives, something that is paid for is on its way to the board: a capture would lack it.
    class Delay
    {
    public:
        Delay() { ++count; }
        Delay(const Delay&) = delete;
        ~Delay() { --count; }

    private:
        friend GameSaveManager;
        static inline int count = 0;
    };

private:
    static bool IsUpdateUser();

    bool hasEnded = false;
};

}
