#pragma once

#include "match3/model/CachedCast.h"
#include "match3/model/EntityEnums.h"
#include "match3/model/EntityRoles.h"
#include "match3/model/HitResult.h"

namespace Gildrake
{

/// A flight that is on its way to an entity, and looks for another goal when that entity goes.
class IComingFlyAway : public Object
{
public:
    virtual void OnDestroyEntity(IPlayGameController& controller) = 0;
};

/// Everything that stands on a tile: pieces, blockers, locks, covers, panels, walls.
///
/// A new kind derives from the base that holds its level record (EntityWithParameter, Piece or EntityWithRect), names itself
/// with ENTITY, says its index and layer to the base, and overrides only the answers in which it differs:
///
///     /// Lies over a piece until it was hit often enough.
///     class DurableCover : public EntityWithParameter<DurabilityParameter>, public IDurability
///     {
///         ENTITY(DurableCover)
///
///     public:
///         DurableCover() : EntityWithParameter(EntityIndex::DURABLE_COVER, Layer::COVER) {}
///
///         int Durability() const override { return parameter.Durability; }
///         bool PreventSwap() const override { return true; }
///         HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override;
///     };
///
/// Whatever changes in play is a member of the entity, and nothing that changes is shared: boards are copied thousands of times
/// a second by the copy constructor, and a copy must never touch the level on the screen. So an entity holds no tile and no
/// other entity of its board, but is told them, and asks the controller. Questions are asked many times a move: they allocate
/// nothing. What the base answers is written beside each.
class Entity : public Object
{
public:
    ~Entity() override;

    EntityIndex Index() const { return index; }
    Layer GetLayer() const { return layer; }
    MatchState GetMatchState() const { return matchState; }

    /// The variant of the kind. Each kind gives its own meaning to the numbers.
    int DisplayType() const { return displayType; }
    void SetDisplayType(int value) { displayType = value; }

    /// Set once a match has counted the entity.
    bool DidCalculatedScore() const { return didCalculatedScore; }
    void SetDidCalculatedScore(bool value) { didCalculatedScore = value; }

    /// The match search leaves out what is in motion.
    bool IsMoving() const { return isMoving; }
    void SetIsMoving(bool value) { isMoving = value; }

    /// Runs when the entity is destroyed. A copy of the entity has a copy of it.
    Ability* GetAbility() const { return ability.Get(); }

    /// The flights that are now heading for this entity. A copy has none: they are not coming for it.
    std::vector<Ref<IComingFlyAway>>& ComingFlyAways() { return comingFlyAways; }
    const std::vector<Ref<IComingFlyAway>>& ComingFlyAways() const { return comingFlyAways; }

    int DestroyScore() const;
    int HitScore() const;
    int CreateScore() const;

    /// The first tile of the board that holds this very entity. It searches the board.
    Tile* GetTile(IGameController& controller) const;

    /// This entity as another of its classes or interfaces, or null.
    template <class T> T* As() { return const_cast<T*>(std::as_const(*this).template As<T>()); }
    template <class T> const T* As() const
    {
        if constexpr (EntityRoles::Contains<T>)
            if (!(Roles() & EntityRoles::Bit<T>)) return nullptr;
        return CachedCast<const T>(this);
    }

    // ---- what ENTITY gives each kind

    virtual Ref<Entity> Clone() const = 0;
    virtual const char* ClassName() const = 0; // without namespace
    virtual uint32_t Roles() const = 0; // bits of EntityRoles

    // ---- what it is

    virtual std::string ToString() const; // "(Entity: NORMAL_PIECE, READY)"
    virtual std::string PrefabName() const { return ClassName(); } // the template of its view
    virtual bool SeparateSpawnSettingByDisplayType() const { return false; }
    virtual ColorIndex GetColor() const { return ColorIndex::NONE; }
    virtual int GetScore() const { return 10; }
    virtual std::array<float, 4> GetScoreColor() const { return {1, 1, 1, 1}; }
    virtual std::string GetTooltipComment() const { return {}; }

    /// By kind, then by display type; 0 when both are the same.
    virtual int CompareTo(const Entity* other) const;

    /// The level record, or null for a kind without one. Readers fill it in place.
    virtual Parameter* GetParameter() { return nullptr; }
    const Parameter* GetParameter() const { return const_cast<Entity*>(this)->GetParameter(); }

    /// Takes over a record of the entity's own class; a record of another class gives it back its first values.
    virtual void SetParameter(const Parameter& parameter) {}

    /// The record in which an interrupted level keeps what this entity did, or null.
    virtual Parameter* GetRecoveryParameter() { return nullptr; }
    const Parameter* GetRecoveryParameter() const { return const_cast<Entity*>(this)->GetRecoveryParameter(); }

    // ---- rules. Prevent… speaks for the whole tile, Can… for this entity

    virtual bool PreventMove() const { return false; }
    virtual bool CanMove() const { return true; }
    virtual bool PreventSwap() const { return false; }
    virtual bool PreventMoveOnConveyor() const { return false; }
    virtual bool CanMoveOnConveyor() const { return true; }
    virtual bool PreventMatch() const { return false; }
    virtual bool CanMatch() const { return false; }
    virtual bool PreventSplashHit() const { return false; }
    virtual bool PreventSendSplashHit() const { return true; }
    virtual bool PreventSingleTouch() const { return false; }
    virtual bool HasSingleTouchActivation() const { return false; }
    virtual bool PreventShuffle() const { return false; }
    virtual bool CanShuffle() const { return false; }
    virtual bool PreventGrow() const { return false; }
    virtual bool CanGrow() const { return false; }
    virtual bool PreventPropagate() const { return false; }
    virtual bool CanPropagate() const { return false; }
    virtual bool PreventSpread() const { return false; }
    virtual bool PreventMerge() const { return false; }
    virtual bool PreventBossMove() const { return false; }
    virtual bool PreventClimberChange() const { return false; }
    virtual bool CanShowTile(DrawMode mode) const { return true; }
    virtual bool IsExcludePiece() const { return false; }
    virtual bool CanBeHidden() const { return layer >= Layer::PIECE; }
    virtual bool CanDestroy() const { return true; }
    virtual bool CanSerialize(const Tile& tile) const { return true; }
    virtual bool CanCreateOnTile(const Tile& tile) const; // when its layer is free there
    virtual bool CanSplashHitByHitType(HitType hitType) const { return false; }

    // Its tile remembers these three, so they do not change while it stands there.
    virtual bool CanPlacePiece() const { return true; }
    virtual bool CanPassThrough() const { return false; }
    virtual bool IsCreator() const { return false; }

    // ---- missions: does this entity count for one about missionEntity?

    virtual bool IsValidMission(const Tile* tile, const Entity& missionEntity) const; // same kind and display type
    virtual bool IsAchievableMission(const Tile* tile, const Entity& missionEntity) const { return IsValidMission(tile, missionEntity); }
    virtual bool IsValidCreation(const Entity& createdEntity) const { return CompareTo(&createdEntity) == 0; }

    // ---- hits

    virtual HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
    {
        return HitResult::NONE;
    }

    /// The hit of a tile on which other work is still going on.
    virtual HitResult HitOnLock(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
    {
        return HitResult::NONE;
    }

    /// The hit that a neighbour passes on. The caller is the neighbour, hitEntity what was hit there, if anything is left of it.
    virtual HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                                Ability* hitAbility)
    {
        return HitResult::NONE;
    }

    /// No number of hits at once brings it nearer to its end: what hits everything until it is gone hits this one a single time.
    virtual bool OutlastsHits() const { return false; }

    virtual void SetMatchState(MatchState state) { matchState = state; }
    virtual void OnWillDestroy(IPlayGameController& controller); // WILL_DESTROY, and tells the coming flights
    virtual void SendDestroyToComingFlyaway(IPlayGameController& controller);
    virtual void OnBeforeDestroy(IPlayGameController& controller) {}

    // ---- its life

    /// Once for each kind, on its prototype: at the load of a level, and at its end.
    virtual void InitializeStaticMembers() {}
    virtual void ReleaseStaticMembers() {}

    /// At the load of a level, in this order. During the first, the stack of the tile must stay as it is.
    virtual void OnCreateAfterLoad(IGameController& controller, Tile& tile) {}
    virtual void InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile) {}
    virtual void InitializeAfterCreateEntity(IGameController& controller, Tile& tile) {} // also when it is set on a tile later
    virtual void OnLoadComplete(IPlayGameController& controller, Tile& tile) {}

    /// When it comes into play: draws a colour for those that ask for a random one; then on its tile.
    virtual void OnCreateInGame(IPlayGameController& controller);
    virtual void OnCreateInGame(IPlayGameController& controller, Tile& tile) {}

    /// The entity that falls out of parentTile: itself when it can move. A creator makes a new one. Null for none.
    virtual Ref<Entity> GetOrCreateCanMoveEntity(IPlayGameController& controller, Tile& parentTile, Tile& dropToTile,
                                                 bool canSpawnByGlobalSetting);

    virtual void OnSwapped(Tile& current) {}
    virtual void OnMoved(IPlayGameController& controller, Tile& fromTile, Tile& toTile) {}
    virtual void OnRestore(IPlayGameController& controller, Tile& parentTile) {} // it was hidden
    virtual void OnAchieveMission(Mission& mission) {}

    // ---- the level editor. The entity is an entry of the palette and stays there; copies of it go on the board

    virtual void Apply(IEditGameController& controller, Tile* tile);
    virtual void UndoApply(IEditGameController& controller, Tile& tile);
    virtual bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) { return false; }
    virtual void DragFinished(IEditGameController& controller, const std::vector<Tile*>& tiles) {}
    virtual void OnResize(const Tile& previousTile, const Tile& tile) {}

protected:
    explicit Entity(EntityIndex index, Layer layer = Layer::NONE);
    Entity(const Entity& other);

    void SetLayer(Layer value) { layer = value; }
    void SetAbility(Ref<Ability> value);

private:
    EntityIndex index;
    Layer layer;
    int displayType = 0;
    MatchState matchState = MatchState::READY;
    bool didCalculatedScore = false, isMoving = false;
    Ref<Ability> ability;
    std::vector<Ref<IComingFlyAway>> comingFlyAways;
};

/// Names a kind of entity, in its class. A kind that derives from another kind names itself too.
#define ENTITY(Kind) \
public: \
    using Entity::OnCreateInGame; \
\
    Ref<Entity> Clone() const override \
    { \
        if (typeid(*this) != typeid(Kind)) throw std::logic_error(std::string(typeid(*this).name()) + " lacks its ENTITY"); \
        return New<Kind>(*this); \
    } \
    const char* ClassName() const override { return #Kind; } \
    uint32_t Roles() const override { return EntityRoles::Of<Kind>(); } \
\
private:

/// A copy of the same class as the original.
template <class T> Ref<T> CloneOf(const T& entity) { return Ref<T>(static_cast<T*>(entity.Clone().Get())); }

}
