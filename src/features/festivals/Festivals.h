#pragma once

#include <span>
#include <string>
#include <vector>

namespace corvane {

/// Which of these currencies can be found now, because their festival runs. Of several festivals with currencies the
/// last one in the table counts.
std::vector<std::string> FestivalCurrenciesAmong(std::span<const std::string> currencyKeys);
/// All of them, in the order of the table.
std::vector<std::string> CurrentFestivalCurrencies();

}  // namespace corvane
