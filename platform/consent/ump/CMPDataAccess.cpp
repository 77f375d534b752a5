/*
 * Reads the consent values from the phone's preferences and can list them as text for people to
 * read. The typed getters of the Android store share one template, which picks the preference
 * file, falls back to the default off the phone and catches errors. The dummy store touches no
 * storage at all.
 */
#include "platform/consent/ump/CMPDataAccess.h"

#include "engine/core/Log.h"
#include "engine/device/SharedPreferences.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/ApplicationUtil.h"

namespace Q7NPlatform::Cmp
{

using namespace Engine;

// T follows from the default's type, and get is the SharedPreferences member that reads that type.
template <class T, class Getter> static T ReadPreference(Getter get, const std::string& key, const T& defaultValue)
{
    try
    {
        // iOS goes the same way as Android, despite the store's name.
        if (!Core::ApplicationUtil::IsRuntimeAndroid() && !Core::ApplicationUtil::IsRuntimeIOS()) return defaultValue;
        // The file is named after the app: "com.example.game" reads
        // "com.example.game_preferences", which is Android's name for the default preferences.
        return (SharedPreferences::Get().*get)(Phone::Get().AppIdentifier() + "_preferences", key, defaultValue);
    }
    catch (const std::exception& error)
    {
        Diagnostics::Q7NLogger::LogWarning(error.what());
        // Not the default: GetCmpSdkID gives -1 for a missing key, but 0 when the read throws.
        return T();
    }
}

int AndroidNativeDataStore::GetInt(const std::string& key, int defaultValue) const
{
    return ReadPreference(&SharedPreferences::getInt, key, defaultValue);
}

float AndroidNativeDataStore::GetFloat(const std::string& key, float defaultValue) const
{
    return ReadPreference(&SharedPreferences::getFloat, key, defaultValue);
}

std::string AndroidNativeDataStore::GetString(const std::string& key, const std::string& defaultValue) const
{
    return ReadPreference(&SharedPreferences::getString, key, defaultValue);
}

// Logs the call, so that its use shows in the log, and hands the default back unchanged.
int DummyNativeDataStore::GetInt(const std::string&, int defaultValue) const
{
    Log::Info("this is DummyNativeDataStore :: GetInt");
    return defaultValue;
}

float DummyNativeDataStore::GetFloat(const std::string&, float defaultValue) const
{
    Log::Info("this is DummyNativeDataStore :: GetFloat");
    return defaultValue;
}

std::string DummyNativeDataStore::GetString(const std::string&, const std::string& defaultValue) const
{
    Log::Info("this is DummyNativeDataStore :: GetString");
    return defaultValue;
}

// Makes one line for each value, read at the moment of the call. Missing values are listed too,
// with their defaults, such as "IABTCF_CmpSdkID: -1".
std::string CMPDataAccess::GetHumanReadableTCString()
{
    std::string text;
    // Puts the prefix before the name, so the names below must match the rest of the keys that the
    // getters read.
    const auto add = [&](std::string_view name, const auto& value) { text += fmt::format("IABTCF_{}: {}\n", name, value); };
    add("CmpSdkID", GetCmpSdkID());
    add("CmpSdkVersion", GetCmpSdkVersion());
    add("PolicyVersion", GetPolicyVersion());
    add("gdprApplies", GetGDPRApplicability());
    add("PublisherCC", GetPublisherCC());
    add("PurposeOneTreatment", GetPurposeOneTreatment());
    add("UseNonStandardTexts", GetUseNonStandardTexts());
    add("TCString", GetTCString());
    add("VendorConsents", GetVendorConsents());
    add("VendorLegitimateInterests", GetVendorLegitimateInterests());
    add("PurposeConsents", GetPurposeConsents());
    add("PurposeLegitimateInterests", GetPurposeLegitimateInterests());
    add("SpecialFeaturesOptIns", GetSpecialFeaturesOptIns());
    add("PublisherRestrictions", GetPublisherRestrictions(0));
    add("PublisherConsent", GetPublisherConsent());
    add("PublisherLegitimateInterests", GetPublisherLegitimateInterests());
    add("PublisherCustomPurposesConsents", GetPublisherCustomPurposesConsents());
    add("PublisherCustomPurposesLegitimateInterests", GetPublisherCustomPurposesLegitimateInterests());
    return text;
}

}
