#pragma once

#include "game/Prelude.h"
#include "match3/verification/BoardVerifiers.h"
#include "match3/verification/MissionVerifiers.h"

namespace Custom
{

/// The same findings, none of which keeps a level from being saved.
template <std::derived_from<ILevelVerify> Verifier> class OnlyWarning : public Verifier
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override
    {
        Verifier::Check(controller, result);
        for (std::string& message : std::exchange(result.errorMessages, {})) result.AddWarning(std::move(message));
    }
};

class CustomCreatorVerify : public OnlyWarning<CreatorVerify>
{};

class CustomInvisibleTileVerify : public OnlyWarning<InvisibleTileVerify>
{};

/// Warns of a creator above a gap, whose pieces would come out of nothing.
class CheckEmptyUnderCreatorVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// The page shows all of the board. Only the first mini game goes from part to part.
class ShownBoardVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// Nothing has a durability for which its kind has no picture: the palette shows how far they go.
class DurabilityVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// Warns of colour locks that have the same place in the queue.
class CustomColorCollectLockVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// A parcel asks for as many targets as there are. One that asks for more is changed, on the editor's board.
class CustomEntityCollectorVerify : public ILevelVerify
{
protected:
    void Check(IGameController& controller, LevelVerifyResult& result) override;
};

/// Knows what this game's blockers let out.
class CustomDestroyEntityMissionVerify : public DestroyEntityMissionVerify
{
public:
    CustomDestroyEntityMissionVerify();

protected:
    void VerifyMission(LevelVerifyResult& result, const IGameController& controller, const DestroyEntityMission& mission) override;

private:
    struct Source
    {
        Ref<Entity> goal, spawner;
    };

    std::vector<Source> SpawnableEntities;
};

}
