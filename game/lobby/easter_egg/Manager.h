#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Task.h"
#include "game/Prelude.h"

/// A surprise for testers: planes and marshmallows that cross the screen now and then.
namespace EasterEgg
{

class EasterEggView;

struct LocalData
{
    int checkSecond = 1; // the dice are thrown at its multiples
    int coolDown = 0; // seconds after a show
    float probability = 0;
};

/// So many are shown at once, once in a run of the game.
struct RemoteData
{
    DESCRIBE_RECORD(RemoteData, planeCount, marshCount)

    int planeCount = 0, marshCount = 0;
};

class IInitializer : public Object
{
public:
    virtual EasterEgg::LocalData LocalData() const = 0;
    virtual Task<std::optional<RemoteData>> GetRemoteData() = 0;
};

class CustomInitializer final : public IInitializer
{
public:
    EasterEgg::LocalData LocalData() const override { return {.checkSecond = 60, .coolDown = 1800, .probability = 0.01f}; }
    Task<std::optional<RemoteData>> GetRemoteData() override;
};

/// It is retired: nobody calls its tick or asks for its remote data.
class Manager : public Object
{
public:
    static constexpr bool IsObsolete = true;

    void Initialize(Ref<IInitializer>) {}

    void DoEverySecond();
    void OnGetRemoteData(const RemoteData& remoteData);
    void ShowPlane();
    void ShowMarshMellow();

    EasterEgg::LocalData LocalData;

private:
    EasterEggView& ActiveView();
    void ShowOnce(int count, void (Manager::*show)());

    Weak<EasterEggView> activeView;
    int elapseSeconds = 0;
    bool needCoolDown = false, checkCoolDown = false; // after a show; for ten seconds after a look at the time
};

}
