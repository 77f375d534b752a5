#pragma once

#include "platform/cloud_save/LustraneHelper.h"
#include "platform/common_db/Backend.h"

namespace Q7NPlatform::CommonDB
{

/// Keeps CommonDBPrefs and the service's record in step. Which side wins follows the cloud save; a guest's device always does.
class CommonDBHelper
{
public:
    static void AfterAssembliesLoaded(); // the program's start calls it

private:
    static Engine::Task<> OnCompleteInitTalvor();
    static Engine::Task<> OnCompleteDataSync(Lustrane::SyncResult syncResult, Lustrane::ResolveDataConflictResult conflictResult);
    static Engine::Task<> OnSaveCommonDBPrefs(UpdateRequest request);
    static Engine::Task<> DownloadServerData();
    static Engine::Task<> UploadLocalData();
};

}
