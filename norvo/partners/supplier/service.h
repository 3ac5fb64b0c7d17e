// The supplier's web service: his catalogue, his stock and our back orders as files, and what he has of an
// article right now. Where it is and who we are there stands in LinkSettings.
#pragma once

#include "kt4/base/date.h"
#include "kt4/files/path.h"
#include "kt4/transfers/transfers.h"
#include "norvo/exchange/link_settings.h"
#include "norvo/trade/supplier_service.h"

namespace norvo::supplier {

enum class ServiceFile { changes = 1, catalogue = 2, stock = 4, back_orders = 8 };
enum class Channel { ftp = 1, http = 2, chosen_file = 4 };

Channel usual_channel();

// One of his files, as it is since that day.
class ServiceRequest {
public:
    ServiceRequest(ServiceFile wanted, Channel channel, DayNumber since);

    // Off the main thread, too. file_error::not_found when the supplier has nothing new.
    Result fetch(const CopyProgress& progress) const;
    // What was fetched goes there, under a first line that tells what it is: see is_an_QuarVelFile.
    Result make_update(const FileSpec& update) const;
    const std::string& file_name() const { return name; }

private:
    const ServiceFile wanted;
    const FileSpec folder;
    Kt2InetSession server;
    std::string name, path;
};

// Fetches it as it is since that day. It lies in the folder "QuarVel" of "NAME_In" afterwards, under a first
// line that tells what it is: see is_an_QuarVelFile. file_error::not_found when the supplier has nothing new.
Result do_quarvel(ServiceFile wanted, Channel channel, DayNumber since, FileSpec& update);
std::string failure_of_fetching(Result failure);  // in words

// What he has of single articles. Cards offer it where his server and the path there are agreed.
bool offers_stock();
Result ask_stock(const std::vector<std::string>& codes, std::vector<std::optional<SupplierStock>>& answers);
// Of his answer: none for what isn't one.
std::optional<SupplierStock> read_stock(std::string_view reply, int decimals);

// As the settings have them
Kt2InetSession ftp_server(const LinkSettings& settings);
Kt2InetSession http_server(const LinkSettings& settings);
std::string our_number(const LinkSettings& settings);  // six characters, as names and requests have it

}
