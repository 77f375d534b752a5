// The collector of the log dumps that players send with a bug report. It notes that they came.
#include "sandbox/backend/WebService.h"
#include "sandbox/Database.h"

namespace Sandbox
{

namespace
{

Reply TakeLogFile(const Request& request)
{
    if (!request.path.ends_with("/files/upload")) return Reply::Text("no such path", 404);
    Database::Run("INSERT INTO log_files VALUES (?, ?)", {request.path, request.body.size()});
    return Reply::Text("1");
}

const WebService logFileService({.name = "logfiles",
                                 .tables = "CREATE TABLE IF NOT EXISTS log_files (path TEXT, size INTEGER)",
                                 .routes = {{"*", TakeLogFile}}});

}

}
