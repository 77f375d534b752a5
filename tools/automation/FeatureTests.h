#pragma once

#include "engine/core/Describe.h"

// What a test driver outside the program can ask for: operations with the mark "Driver", of a tester's game, from the same machine
// (`sandbox call CLASS.OPERATION`). They put a feature into a known state. The driver hears their answer, or why they failed.

struct DailyRewardTestHelper
{
    DESCRIBE(DailyRewardTestHelper, void, TestProgress)

public:
    static void TestProgress(); // seven days of rewards
};

struct HeartTestHelper
{
    DESCRIBE(HeartTestHelper, void, IsHeartConsumed)

public:
    static bool IsHeartConsumed();
};

struct PiggyBankTestHelper
{
    DESCRIBE(PiggyBankTestHelper, void, TestUnlock, TestBuy)

public:
    static void TestUnlock(); // coins before and after it unlocks
    static void TestBuy();
};

/// A level anywhere on the road, and back. The player's progress is kept in between, also over a restart.
struct ReadyPopupTestHelper
{
    DESCRIBE(ReadyPopupTestHelper, void, TestStart, TestEnd)

public:
    static void TestStart();
    static void TestEnd();
};

/// The cloud save and the logins on which it stands.
struct DatasyncTestHelper
{
    DESCRIBE(DatasyncTestHelper, void, IsSyncInitialized, IsSocialLoggedIn, SetDummyDataConflictResolver, ConnectLustraneOnFacebook,
             ConnectLustraneOnApple, SocialLoginFacebook, SocialLoginApple)

public:
    static bool IsSyncInitialized();
    static bool IsSocialLoggedIn();
    static void SetDummyDataConflictResolver(); // the server's data is taken, whatever differs

    // The first of each two counts, until the program ends.
    static Engine::Task<> ConnectLustraneOnFacebook();
    static Engine::Task<> ConnectLustraneOnApple();
    static Engine::Task<> SocialLoginFacebook();
    static Engine::Task<> SocialLoginApple();
};
