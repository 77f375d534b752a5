/*
 * Queues rows and sends them to the sheet from one background loop at a time. The loop first finds
 * where the sheet ends, then writes everything that waits as one block; rows leave the queue only
 * after the service has confirmed them.
 */
#include "tools/makers/SheetWriter.h"

#include "engine/core/Clock.h"
#include "engine/core/Words.h"
#include "game/Prelude.h"

using namespace Engine;
using Q7NModule::GoogleSpreadSheet::GoogleSheetManager;

SheetWriter::SheetWriter(const std::string& sheetId, std::string sheetName, Row header)
    : sheet(New<GoogleSheetManager>(sheetId, Patience)), name(std::move(sheetName)), header(std::move(header))
{}

void SheetWriter::Add(Row row)
{
    if (IsBlank(name)) return;
    if (!row.empty()) waiting.push_back(std::move(row));
    if (!isWriting) Write().Start();
}

Task<> SheetWriter::Write()
{
    isWriting = true;
    for (int tries = 0; (nextRow == 0 || !waiting.empty()) && tries < MostTries;)
    {
        const bool isDone = nextRow == 0 ? co_await FindEnd() : co_await WriteWhatWaits();
        tries = isDone ? 0 : tries + 1;
        if (!isDone) co_await Frame.DelayRealTime(tries);
    }
    isWriting = false;
    if (!waiting.empty()) Q7NLogger::LogWarning("{} rows could not be written to the sheet {}", waiting.size(), name);
}

Task<bool> SheetWriter::FindEnd()
{
    if (!co_await sheet->CreateSheetIfNotExist(name)) co_return false;
    const std::optional<int> end = co_await sheet->GetFirstEmptyRow(name);
    if (!end || !co_await sheet->SetRow(name, 1, 1, header)) co_return false;
    // Row 1 is the header's, so an empty sheet whose end is 1 still starts at 2.
    nextRow = std::max(*end, 2);
    co_return true;
}

Task<bool> SheetWriter::WriteWhatWaits()
{
    // Rows may join during the wait; only those counted here were sent and may go.
    const size_t count = waiting.size();
    if (!co_await sheet->SetRange(name, nextRow, 1, waiting)) co_return false;
    nextRow += int(count);
    waiting.erase(waiting.begin(), waiting.begin() + int(count));
    co_return true;
}
