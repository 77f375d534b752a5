#pragma once

#include "game/data/SavedValue.h"
#include "game/views/play/CustomPlayGameView.h"
#include "match3/play/PlayGameController.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

/// A small marshmallow that plays tricks on testers. When it is called it attacks the board; in the editor's build it seldom comes by
/// itself, too, and attacks after its visit. Until the board rests again nobody can touch it; but no longer than the level lasts, with
/// which it goes too.
class SmallMarshSpawner final : public Component
{
    DESCRIBE(SmallMarshSpawner, Component)

public:
    static constexpr double VisitInterval = 3; // seconds between two chances
    static constexpr float AppearProbability = 0.002f; // of each
    static inline SavedValue<DateTime> LastAppearTime{"SMALL_MARSH_APPEAR_TIME", OnPhone};
    static bool CanAppear();

    void TryAppearMarsh(); // a visit, by chance, or the attack that follows one
    Task<> AppearMarsh();
    void UltraRapidFire(Ptr<Node> caller = nullptr); // hides who has called, and attacks in one of its ways

    // ---- its ways. Each ends when the board has been judged
    Task<> AttackByMarsh() { return Run(&SmallMarshSpawner::StrikeInFlight); }
    Task<> AttackByMarsh2() { return Run(&SmallMarshSpawner::ShootVolley); }
    Task<> AttackByMarsh3() { return Run(&SmallMarshSpawner::Dive); }
    Task<> AttackByMarsh4() { return Run(&SmallMarshSpawner::LetBulletsRain); }
    Task<> AttackByMarsh5() { return Run(&SmallMarshSpawner::LetStrikesRain); }

protected:
    void OnUpdate() override;
    void OnDisabled() override { lock.reset(); }

private:
    struct Board
    {
        Weak<PlayGameController> controller;
        Weak<CustomPlayGameView> view;

        static Board Now();
        bool IsOver() const; // or there is none
        Vector3 PlaceOf(const Tile& tile) const { return view->GetTileView(tile)->GetNode().Position(); }
    };
    using Attack = Task<> (SmallMarshSpawner::*)(Board board);

    Task<> Run(Attack attack);
    Task<> Judge(Board board) const;
    void HoldTouches();

    Task<> StrikeInFlight(Board board);
    Task<> ShootVolley(Board board);
    Task<> Dive(Board board);
    Task<> LetBulletsRain(Board board);
    Task<> LetStrikesRain(Board board);

    Task<> AttackBlocks(Board board, Ref<Node> marsh, double timeLimit) const;
    Task<> AttackBlock(Board board, Ref<Node> marsh, Ref<Tile> tile) const;
    Task<> AttackBlocksInfinite(Board board, double timeLimit) const;
    Task<> AttackBlockInfinite(Board board, Ref<Tile> tile) const;
    void ShotBlocks(const Board& board, const Node& marsh, bool isBig);
    Task<> DropBounceBlocks();

    double nextChance = 1; // since it is here
    double lived = 0;
    bool isRequireMarshAttack = false; // a visit has been
    int attacks = 0; // that run
    std::optional<Q7NModule::Core::ScreenMultiLock> lock;
};

}
