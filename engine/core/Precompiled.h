#pragma once

// What nearly every file uses, compiled once.
#include <algorithm>
#include <any>
#include <array>
#include <chrono>
#include <cmath>
#include <cstdint>
#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <numeric>
#include <optional>
#include <ranges>
#include <set>
#include <span>
#include <sstream>
#include <string>
#include <string_view>
#include <thread>
#include <unordered_map>
#include <unordered_set>
#include <variant>
#include <vector>

#include <boost/container/static_vector.hpp>
#include <boost/json.hpp>
#include <fmt/format.h>

#include "engine/core/Clock.h"
#include "engine/core/Describe.h"
#include "engine/core/Event.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Task.h"
