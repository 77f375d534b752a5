#pragma once

#include "engine/core/Task.h"

#include <string>
#include <vector>

namespace Vorteq
{

/// The way to the older profile services. Both give the empty text when the transfer fails.
class VorteqRequest
{
public:
    static constexpr int VQ_REQUEST_TIMEOUT = 3; // seconds
    using Parameters = std::vector<std::pair<std::string, std::string>>;

    /// The address ends where the encrypted parameters go. Nothing when the reply cannot be decrypted.
    static Engine::Task<std::optional<std::string>> GetAsync(std::string url, Parameters parameter);
    static Engine::Task<std::optional<std::string>> GetAsyncWithoutEncrypt(std::string url);

private:
    static std::string GetParameter(const Parameters& dictionary);
    static Engine::Task<std::optional<std::string>> WaitForRequestGet(std::string url, std::string query); // nothing: it failed
    static std::optional<std::string> DecryptResponse(const std::string& responseText);
};

}
