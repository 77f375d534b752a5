#pragma once

#include "engine/core/Event.h"
#include "platform/common_db/CommonDBData.h"

namespace Q7NPlatform::CommonDB
{

/// The player's own record, one for each environment. Set values, then Save: that stores them, and sends those that were set. Until the
/// service has confirmed a value it counts as unsent, also over a restart, and no download takes it back.
class CommonDBPrefs
{
public:
    [[clang::no_destroy]] static inline Engine::Event<> OnReplaceData;
    [[clang::no_destroy]] static inline Engine::Event<const UpdateRequest&> OnSave; // also when nothing was set

    static CommonDBData& DataSet();
    static bool IsReady() { return isReady; } // the exchange with the service after the login is over, however it went

    /// Reads the store again; what was set and not saved is lost. False when it holds nothing that can be read.
    static bool Init(Q7KXConfig::Environment environment);
    static void Save();
    static void SendUnsent(); // once more, since it may go through now

    static bool HasKey(const std::string& key) { return DataSet().HasKey(key); }
    static int GetInt(const std::string& key, int defaultValue) { return DataSet().GetInt(key, defaultValue); }
    static float GetFloat(const std::string& key, float defaultValue) { return DataSet().GetFloat(key, defaultValue); }
    static std::string GetString(const std::string& key, const std::string& defaultValue) { return DataSet().GetString(key, defaultValue); }
    static void SetInt(const std::string& key, int newValue) { DataSet().SetInt(key, newValue); }
    static void SetFloat(const std::string& key, float newValue) { DataSet().SetFloat(key, newValue); }
    static void SetString(const std::string& key, std::string newValue) { DataSet().SetString(key, std::move(newValue)); }

    static ReplaceRequest ToReplaceRequest() { return {DataSet().intData, DataSet().floatData, DataSet().stringData}; }

private:
    friend class CommonDBHelper;

    static std::string SaveKey();
    static void SetReady() { isReady = true; }
    static void RestoreDirty(const UpdateRequest& request) { DataSet().RestoreDirty(request); }

    /// The store gets it with the next Save. What is unsent stays on top of it, and so does `sentMeanwhile`.
    static void ReplaceDataSet(const Common& record, const UpdateRequest& sentMeanwhile);
    static void ReplaceDataSet(CommonDBData data);

    static UpdateRequest Unsent();
    static void SetUnsent(const UpdateRequest& entries);
    static void Confirm(const UpdateRequest& sent); // but not a value that has changed again since
    static void ForgetChanges();

    static inline Q7KXConfig::Environment environment = {};
    [[clang::no_destroy]] static inline std::optional<CommonDBData> dataSet;
    static inline bool isReady = false;
};

}
