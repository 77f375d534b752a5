#pragma once

#include "engine/core/DateTime.h"
#include "game/data/RewardInfo.h"
#include "game/Prelude.h"

/// A life that waits in the box.
struct ReceivedRewardInfo
{
    std::string sender;
    DateTime receiveTime;
    RewardInfo rewardInfo = RewardInfo::HeartCount(1);
    DESCRIBE_RECORD(ReceivedRewardInfo, sender, receiveTime, rewardInfo)
    bool operator==(const ReceivedRewardInfo&) const = default;
};

/// The lives that mates have sent. The player takes them out when he needs them. The box stays on the device.
struct HeartBox
{
    static constexpr const char* SaveKey = "BAND_RECEIVED_REWARD_DATA";
    static constexpr const char* FromTheGame = "Developer"; // the sender of those that are a reward
    static constexpr size_t MaxHeartSaveCount = 10; // from mates; rewards go in beyond that

    static std::vector<ReceivedRewardInfo> Lives(); // oldest first
    static bool CanAddHeart() { return Lives().size() < MaxHeartSaveCount; }
    static bool AddHeart(const std::string& sender); // false when there is no room
    static void AddHeartForce(const std::string& sender, int count = 1);
    static bool TakeOutHeart(const ReceivedRewardInfo& info); // false when it is not there
    static std::optional<ReceivedRewardInfo> TakeOutHeart(); // the oldest, if there is any
    static std::optional<ReceivedRewardInfo> TakeOutHeart(const std::string& sender); // the oldest of his
};
