/*
 * Judges a device by its memory and its model name. Both lists of models go through
 * ContainsDevice, which minds upper and lower case, so their words must be written in small
 * letters to match LowerCaseDeviceModel.
 */
#include "game/data/QualitySettingHandler.h"

#include "engine/core/Words.h"
#include "engine/device/Phone.h"
#include "game/data/Define.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/Prelude.h"

namespace Optimization
{

static constexpr std::string_view lowMemoryTestKey = "LowMemoryTestFlag";

// Outside testing the stored flag has no effect, even if it was left switched on.
bool QualitySettingHandler::IsLowMemoryTestNow() { return Define::IsTesting() && PlayerPrefsHelper::GetBool(lowMemoryTestKey); }
void QualitySettingHandler::SetLowMemoryTestNow(bool value) { PlayerPrefsHelper::SetBool(lowMemoryTestKey, value); }

std::string QualitySettingHandler::LowerCaseDeviceModel() { return InSmallLetters(Phone::Get().DeviceModel()); }

bool QualitySettingHandler::ContainsDevice(const std::vector<std::string_view>& targets, std::string_view myDevice)
{
    // A word may occur anywhere in the name and in any order, also inside a longer word:
    // "galaxy,a12" fits "galaxy a125" too.
    const auto occurs = [&](const auto& word) { return myDevice.find(std::string_view(word.begin(), word.end())) != myDevice.npos; };
    // A target without words would fit every device, because all_of is true for an empty range.
    return std::ranges::any_of(targets,
                               [&](std::string_view target) { return std::ranges::all_of(std::views::split(target, ','), occurs); });
}

bool QualitySettingHandler::IsLowSpecAndroidDevice()
{
    // Only commas part the words, so "spark 4" must occur with its space. An entry of one word,
    // such as "vivo", takes in each model whose name contains it.
    static const std::vector<std::string_view> CheckDeviceModels{
        "moto,pure",  "redmi,9a",    "huawei,y9s", "vivo",          "v2065",       "v2029",       "oppo,cph2239", "dandelion,9a",
        "galaxy,a12", "galaxy,a10s", "galaxy,a32", "so-01j,xperia", "motorola,g4", "galaxy,a03s", "galaxy,a21",   "galaxy,a51",
        "galaxy,a54", "core,a03",    "galaxy,a13", "galaxy,a21s",   "galaxy,a53",  "a53,5g",      "galaxy,a10",   "galaxy,a14",
        "a14,5g",     "galaxy,a15",  "a15,5g",     "a32,5g",        "a54,5g",      "tab,galaxy",  "tab,a8",       "b130dl",
        "x306f",      "sv55",        "9032",       "pure",          "kc8",         "spark 4",     "t380",         "t385",
        "t387",       "a125",        "s127",       "e6 play"};
    if (IsLowMemoryTestNow()) return true;
    if (!Define::IsAndroid() || !Service<Phone>::IsInstalled()) return false; // tools read texts without a device
    const int memory = Phone::Get().SystemMemory();
    // Up to 3072 any model is weak, from 3073 to 4096 only a listed one, and above that none. A
    // listed model is weak with 4000 but not with 6000, and its name is looked at only in the
    // middle range.
    return memory <= LowRamSize || (memory <= CheckRamSize && ContainsDevice(CheckDeviceModels, LowerCaseDeviceModel()));
}

bool QualitySettingHandler::IsAdFreeTarget() { return ContainsDevice({"mediapad", "kftrwi"}, LowerCaseDeviceModel()); }

bool QualitySettingHandler::IsExtraLowRamMemory() { return Define::IsAndroid() && Phone::Get().SystemMemory() <= ExtraLowRamMemorySize; }

}
