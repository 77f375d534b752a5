#pragma once

#include "match3/model/Parameter.h"

namespace Gildrake
{

NAMED_ENUM(GlobalSettingIndex, NONE = std::numeric_limits<int>::min(), NORMAL_PIECE = 1, SPAWN_PIECE, SCORE, CAMERA, CASCADING, MYSTERY,
           TIME_BOMB, DIFFICULTY, PIECE_SPREADER, BOSS, REVERSE_GRAVITY, BOOSTER)

/// A rule of the whole level. The initializer has a prototype of each; every controller has copies of its own, whose records the
/// level's file fills. The records are copied as well: what a level or a simulation changes there must reach no other.
class GlobalSetting : public Object
{
public:
    GlobalSettingIndex Index() const { return index; }

    virtual Ref<GlobalSetting> Clone() const = 0;

    /// A level has one of its kind at most.
    virtual bool Exclusive() const = 0;
    virtual bool IsEqual(const GlobalSetting* other) const { return other && other->index == index; }

    virtual Parameter& GetParameter() = 0;
    const Parameter& GetParameter() const { return const_cast<GlobalSetting*>(this)->GetParameter(); }

    /// Takes over a record of the setting's own class; a record of another class gives it back its first values.
    virtual void SetParameter(const Parameter& parameter) = 0;

    /// In the order of a level's life: after the record came from the level's file; once the board is there; at the start of play.
    virtual void InitializeAfterLoad(IGameController& controller) {}
    virtual void AfterInitialize(IGameController& controller) {}
    virtual void OnStartGame(IPlayGameController& controller) {}

protected:
    GlobalSetting(GlobalSettingIndex index, IGameInitializer& initializer) : index(index), initializer(&initializer) {}

    /// It outlives the settings that it made.
    IGameInitializer& Initializer() const { return *initializer; }

private:
    GlobalSettingIndex index;
    IGameInitializer* initializer;
};

template <std::derived_from<Parameter> T> class GlobalSettingWithParameter : public WithParameter<T, GlobalSetting>
{
public:
    T& GetParameter() override { return this->parameter; }

protected:
    using WithParameter<T, GlobalSetting>::WithParameter;
};

/// Lets a kind of setting be copied; every kind says it of itself, also when it derives from another.
#define GLOBAL_SETTING(Kind) \
public: \
    Ref<GlobalSetting> Clone() const override { return New<Kind>(*this); } \
\
private:

}
