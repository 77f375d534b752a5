#pragma once

#include "platform/user_record/Backend.h"

namespace Q7NPlatform::Brindle
{

/// Reports social ids and purchases, and tells the help desk whether the player has ever paid. It changes nothing in the game.
class BrindleHelper
{
public:
    static constexpr const char* BRINDLE_PU_KEY = "brindle_pu";

    /// After a guest's login, or after a sync that has succeeded: until then it is not settled which account the device has.
    static bool IsReady() { return isReady; }
    static void SetIsReady(bool value);
    static Engine::Task<bool> WaitUntilReady();
    static std::string RepoId(); // the last word of the app's identifier

    static Engine::Task<std::optional<std::vector<BrindleData>>> GetRawData();
    static Engine::Task<std::optional<BrindleData>> GetData();
    static Engine::Task<std::optional<GlobalData>> GetGlobalData();
    /// The player's own record with the purchases of all; nothing when his is not among them.
    static std::optional<BrindleData> MergeRawData(const std::vector<BrindleData>& rawData);

    static Engine::Task<> UpdateSocial();
    static Engine::Task<> UpdatePurchase(std::string purchaseItem, std::string purchasePrice);
    static Engine::Task<> SetPuToHelpMetaData();

    static void AfterAssembliesLoaded(); // the program's start calls it

private:
    static inline bool isReady = false;
};

}
