#pragma once

#include <optional>
#include <set>
#include <string>

/// The two characters who may not come along into every level.
class CharacterBoosterChecker
{
public:
    static constexpr std::string_view AssetName = "unavailable_zoduv_levels";
    static constexpr char Split = ',';

    static bool CanUseZoduv(int level); // nowhere, as long as the list of his bad levels cannot be read
    static bool CanUseMaster(int level);

    static std::optional<std::set<int>> LoadData();
    /// What is no number, or is there twice, is reported and passed over.
    static std::set<int> ParseLevels(const std::string& text);

private:
    [[clang::no_destroy]] static inline std::optional<std::set<int>> unavailableZoduvLevels;
};
