/*
 * Gives typed access to the consent values that the form leaves in the device's preferences. Each
 * getter of CMPDataAccess pairs a key with the default for a missing one, and passes both through
 * NativeDataStore to the platform's store. Nothing is kept here between calls, so a getter called
 * after the form has closed reads the preferences anew. The code here reads and does not write.
 */
#pragma once

#include <string>

namespace Q7NPlatform::Cmp
{

// A store answers a missing key with the caller's default, so the meaning of "missing" is settled
// where the key is named.
class INativeDataStoreInterface
{
public:
    virtual ~INativeDataStoreInterface() = default;
    virtual int GetInt(const std::string& key, int defaultValue) const = 0;
    virtual float GetFloat(const std::string& key, float defaultValue) const = 0;
    virtual std::string GetString(const std::string& key, const std::string& defaultValue) const = 0;
};

/// The app's default preferences on a phone. Elsewhere it has only the defaults; a read that fails gives 0 or the empty text.
class AndroidNativeDataStore final : public INativeDataStoreInterface
{
public:
    int GetInt(const std::string& key, int defaultValue) const override;
    float GetFloat(const std::string& key, float defaultValue) const override;
    std::string GetString(const std::string& key, const std::string& defaultValue) const override;
};

// Gives the caller's default for any key, with a line in the log.
class DummyNativeDataStore final : public INativeDataStoreInterface
{
public:
    int GetInt(const std::string& key, int defaultValue) const override;
    float GetFloat(const std::string& key, float defaultValue) const override;
    std::string GetString(const std::string& key, const std::string& defaultValue) const override;
};

// The one place that picks the store. The getters below go through it, so another store needs a
// change to impl alone.
class NativeDataStore
{
public:
    static int GetInt(const std::string& key, int defaultValue) { return impl.GetInt(key, defaultValue); }
    static float GetFloat(const std::string& key, float defaultValue) { return impl.GetFloat(key, defaultValue); }
    static std::string GetString(const std::string& key, const std::string& defaultValue = "") { return impl.GetString(key, defaultValue); }

private:
    // Holds no state, and being inline it is one object for the whole program.
    static inline const AndroidNativeDataStore impl{};
};

/// What the consent form has stored, in the keys of the Transparency and Consent Framework. Consents are texts of '0' and '1', one
/// for each purpose or vendor.
struct CMPDataAccess
{
    // Looks at the first character alone: "1000" is agreed, "0111" is not. An empty text is not
    // agreed either, so a missing key or a failed read counts as a refusal.
    static bool IsAgreedReadFromPurposeConsent() { return GetPurposeConsents().starts_with('1'); } // to the use of the device's storage
    static bool IsAgreed() { return GetVendorConsents().size() > 1; }
    static std::string GetHumanReadableTCString();

    // A missing key gives -1 here and in the next three, which keeps it apart from a stored 0.
    static int GetCmpSdkID() { return NativeDataStore::GetInt("IABTCF_CmpSdkID", -1); }
    static int GetCmpSdkVersion() { return NativeDataStore::GetInt("IABTCF_CmpSdkVersion", -1); }
    static int GetPolicyVersion() { return NativeDataStore::GetInt("IABTCF_PolicyVersion", -1); }
    // Three answers, then: 1 when the GDPR applies, 0 when it does not, and -1 when nothing is
    // stored.
    static int GetGDPRApplicability() { return NativeDataStore::GetInt("IABTCF_gdprApplies", -1); }
    // A missing key gives "AA", not the empty text, so testing for empty does not find it.
    static std::string GetPublisherCC() { return NativeDataStore::GetString("IABTCF_PublisherCC", "AA"); }
    // Here and in the next one a missing key reads the same as a stored 0.
    static int GetPurposeOneTreatment() { return NativeDataStore::GetInt("IABTCF_PurposeOneTreatment", 0); }
    static int GetUseNonStandardTexts() { return NativeDataStore::GetInt("IABTCF_UseNonStandardTexts", 0); }
    // From here on a missing key gives the empty text, the default of NativeDataStore::GetString.
    static std::string GetTCString() { return NativeDataStore::GetString("IABTCF_TCString"); }
    static std::string GetVendorConsents() { return NativeDataStore::GetString("IABTCF_VendorConsents"); }
    static std::string GetVendorLegitimateInterests() { return NativeDataStore::GetString("IABTCF_VendorLegitimateInterests"); }
    // The place in the text is the purpose's number less one: "0110" consents to purposes 2 and 3.
    static std::string GetPurposeConsents() { return NativeDataStore::GetString("IABTCF_PurposeConsents"); }
    static std::string GetPurposeLegitimateInterests() { return NativeDataStore::GetString("IABTCF_PurposeLegitimateInterests"); }
    static std::string GetSpecialFeaturesOptIns() { return NativeDataStore::GetString("IABTCF_SpecialFeaturesOptIns"); }
    // The key ends in the number, with no separator: 3 reads "IABTCF_PublisherRestrictions3".
    static std::string GetPublisherRestrictions(int id)
    {
        return NativeDataStore::GetString("IABTCF_PublisherRestrictions" + std::to_string(id));
    }
    static std::string GetPublisherConsent() { return NativeDataStore::GetString("IABTCF_PublisherConsent"); }
    static std::string GetPublisherLegitimateInterests() { return NativeDataStore::GetString("IABTCF_PublisherLegitimateInterests"); }
    static std::string GetPublisherCustomPurposesConsents() { return NativeDataStore::GetString("IABTCF_PublisherCustomPurposesConsents"); }
    static std::string GetPublisherCustomPurposesLegitimateInterests()
    {
        return NativeDataStore::GetString("IABTCF_PublisherCustomPurposesLegitimateInterests");
    }
};

}
