// Keeps a record of each purchase that a game tells it of, once.
#include "sandbox/backend/WebService.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"

namespace Sandbox
{

namespace
{

Reply RecordPurchase(const Request& request)
{
    // The product is the one field that must be there; the others may be empty.
    if (request.Field("productId").empty())
    {
        const Engine::JsonObject error{{"statusCode", 400}, {"error", "Bad Request"}, {"message", "productId is missing"}};
        return {.status = 400, .body = Engine::WriteJson(error)};
    }
    // An empty token becomes NULL, and a UNIQUE column takes many NULLs, so purchases without a
    // token are each recorded. A token seen before is ignored, and the game still hears success,
    // so it may safely tell of a purchase twice.
    Database::Run("INSERT OR IGNORE INTO purchase_records VALUES (NULLIF(?, ''), ?, ?, ?)",
                  {request.Field("purchaseToken"), request.Field("userId"), request.Field("platform"), request.Field("productId")});
    return Reply::Success();
}

const WebService purchaseRecordService(
    {.name = "purchase-record",
     .tables = "CREATE TABLE IF NOT EXISTS purchase_records (token TEXT UNIQUE, user TEXT, platform TEXT, product TEXT)",
     .routes = {{"/v1/receipts", RecordPurchase}}});

const Command purchasesCommand("purchases", "", "lists the purchases that games have reported", [](const Words&)
{
    std::string lines;
    // The order of rowid is the order of arrival. A line reads coins on Android by nobody when the
    // user is empty.
    for (const Row& row : Database::Run("SELECT product, platform, user FROM purchase_records ORDER BY rowid"))
        lines += fmt::format("{}{} on {} by {}", lines.empty() ? "" : "\n", row[0], row[1], row[2].empty() ? "nobody" : row[2]);
    return lines.empty() ? "none was reported" : lines;
});

}

}
