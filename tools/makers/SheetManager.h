#pragma once

#include "engine/core/Describe.h"

namespace Q7NModule::GoogleSpreadSheet
{

/// What the service answers. The result of a read is JSON in `value`.
struct GoogleData
{
    DESCRIBE_RECORD(GoogleData, sheetId, sheetName, col, row, width, height, order, result, msg, value)
    std::string sheetId, sheetName;
    int col = 0, row = 0, width = 0, height = 0;
    std::string order, result, msg, value;

    std::string ToString() const; // for the log
};

/// Reads and writes an online spreadsheet through the web app at the setting "Sheets_Url". Rows and columns count from 1. An answer is
/// empty when none came, or when it cannot be read: whoever writes on below what is there must know where that ends. A large sheet takes
/// the web app minutes, so it is waited for as long as the line holds, unless the owner has less patience.
class GoogleSheetManager : public Engine::Object
{
public:
    using Cells = std::vector<std::string>;
    using Grid = std::vector<Cells>;
    template <class T> using Answer = Engine::Task<std::optional<T>>;

    static inline bool logResponse = false; // each answer as it came
    const std::string& Failure() const { return failure; } // why the last answer was empty

    explicit GoogleSheetManager(std::string sheetId, std::optional<double> patience = {}) : sheetId(std::move(sheetId)), patience(patience)
    {}

    Answer<Grid> GetRange(std::string sheetName, int row, int col, int width, int height) const;
    Answer<Cells> GetRow(std::string sheetName, int row, int col, int width) const;
    Answer<Cells> GetColumn(std::string sheetName, int row, int col, int height) const;
    Answer<Grid> GetDataRange(std::string sheetName) const;
    Answer<std::string> GetValue(std::string sheetName, int row, int col) const;
    Answer<Cells> GetSheetNames() const;
    Answer<bool> HasSheet(std::string sheetName) const;
    Answer<int> GetLastRow(std::string sheetName) const; // that holds anything
    Answer<int> GetFirstEmptyRow(std::string sheetName) const; // below it

    // False when the service did not say that it was done.
    Engine::Task<bool> SetRange(std::string sheetName, int row, int col, Grid values) const;
    Engine::Task<bool> SetRow(std::string sheetName, int row, int col, Cells values) const;
    Engine::Task<bool> SetColumn(std::string sheetName, int row, int col, Cells values) const;
    Engine::Task<bool> SetValue(std::string sheetName, int row, int col, std::string value) const;
    Engine::Task<bool> SetColor(std::string sheetName, int row, int col, int width, int height, std::string color) const;
    Engine::Task<bool> CreateSheet(std::string sheetName) const;
    Engine::Task<bool> CreateSheetIfNotExist(std::string sheetName) const;
    Engine::Task<bool> DeleteSheetIfExist(std::string sheetName) const;

private:
    using Fields = std::vector<std::pair<std::string, std::string>>;

    Answer<GoogleData> Post(const char* order, Fields fields = {}) const;
    template <class T> Answer<T> Ask(const char* order, Fields fields = {}) const; // the value as a T
    Engine::Task<bool> Tell(const char* order, Fields fields) const;

    std::string sheetId;
    std::optional<double> patience; // seconds for each answer
    mutable std::string failure;
};

}
