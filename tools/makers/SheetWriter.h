#pragma once

#include "tools/makers/SheetManager.h"

/// Writes rows below each other into a sheet, in the background and in their order. It first asks where the sheet ends, and writes a row
/// again until the service has said that it is there: a lost answer costs neither a row nor those of an earlier run.
class SheetWriter : public Engine::Object
{
public:
    using Row = Q7NModule::GoogleSpreadSheet::GoogleSheetManager::Cells;

    /// The sheet is made where there is none. Without a name, nothing is written.
    SheetWriter(const std::string& sheetId, std::string sheetName, Row header);

    void Open() { Add({}); } // so that it is there before the first row
    void Add(Row row);
    bool IsDone() const { return !isWriting; } // or has given up

private:
    static constexpr int MostTries = 8; // one after another that fail
    static constexpr double Patience = 30; // seconds for an answer, before the row is written again

    Engine::Task<> Write();
    Engine::Task<bool> FindEnd();
    Engine::Task<bool> WriteWhatWaits();

    Engine::Ref<Q7NModule::GoogleSpreadSheet::GoogleSheetManager> sheet;
    std::string name;
    Row header;
    std::vector<Row> waiting;
    int nextRow = 0; // not known yet
    bool isWriting = false;
};
