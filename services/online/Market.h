#pragma once

#include <string>

#include "services/online/AppIds.h"

/// The pages of the maker's programs in the app market. Main thread.
namespace Market {

/// Of the program with this name or bundle identifier; "%BUNDLE_ID%" is this one. Any other text is
/// a search for its maker, and one with "https://" an address. `source` and `campaign` tell the
/// market who sent the person. The market's own address is the setting "MarketDetailsURL": without
/// it no page opens.
void OpenMarket(const std::string& path, bool showInsideApp, const std::string& source,
                const std::string& campaign, bool openToRate);
void OpenMarketToRate(const std::string& path, bool showInsideApp, const std::string& source,
                      const std::string& campaign);

Corvane::Service::Apps::AppIds::Found AppByIndentifier(const std::string& identifier);
/// The maker's name as it stands in addresses.
std::string CorvaneApps();

}  // namespace Market
