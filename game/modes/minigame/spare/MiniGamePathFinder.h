#pragma once

#include "engine/animation/Tween.h"
#include "game/Prelude.h"
#include "match3/model/IPlayGameController.h"

#include <deque>
#include <set>

class MiniGameView;

/// Walks over the first game's board along its empty cells: in at the left edge, and then always to the one farthest to the right that
/// it can reach. It looks for a way once a second, and changes nothing.
class MiniGamePathFinder final : public Component
{
    DESCRIBE(MiniGamePathFinder, Component)

public:
    bool IsInitialized() const { return bool(view); }

    /// The cells at which the next walk turns, and the one where it ends. None when there is nowhere to go.
    std::vector<Gildrake::Tile*> NextWalk(const Gildrake::IPlayGameController& board);

protected:
    void OnCreated() override;
    void OnUpdate() override;

private:
    void Initialize();
    bool FindPath(const Gildrake::IPlayGameController& board);
    bool TrySetFirstPos(const Gildrake::IPlayGameController& board);
    void FindRecursive(Gildrake::Tile& currentTile);

    Weak<MiniGameView> view;
    Weak<Gildrake::Tile> current; // where it stands
    double timer = 0; // since it last looked
    std::deque<Vector3> legs; // still to walk
    AnimationSlot leg;

    // ---- of one search
    std::vector<Gildrake::Tile*> cachedPath, path; // to the cell that it looks at, and to the best one so far
    Gildrake::Tile* goalPos = nullptr;
    std::set<const Gildrake::Tile*> candidates; // not visited yet
};
