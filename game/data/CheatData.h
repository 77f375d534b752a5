#pragma once

#include "game/data/Define.h"

/// A switch for testers. For everybody else it is off, whatever it was set to.
class TesterSwitch
{
public:
    explicit operator bool() const { return isOn && Define::IsTesting(); }
    void Set(bool value) { isOn = value; }

private:
    bool isOn = false;
};

struct CheatData
{
    static inline TesterSwitch SetDropSpeedEqual; // a column falls at one speed
    static inline TesterSwitch TabSwiperTest; // the lobby's tabs follow every drag that did not begin on a button
    static inline TesterSwitch ShowFlyawayPriority; // each tile shows how much flyers want it
    static inline TesterSwitch RewardAdFailTest; // every rewarded video fails
    static inline int CharacterOnSolver = -1; // who comes along when a solver plays, or the recommended one
    static inline TesterSwitch IsCascadingTestMode; // new pieces help as on the day after a loss or a purchase
};
