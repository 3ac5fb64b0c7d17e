#include "norvo/trade/retail_chain.h"

#include "norvo/session/firm_settings.h"
#include "norvo/session/program_options.h"

#include <algorithm>

namespace norvo {

// The same switch offers goods by their places: who has no such partner keeps to that.
bool has_retail_chain()
{
    return is_on(program_option::picks_by_location) && firm_setting("tarvo.fornitore");
}

bool is_of_retail_chain(std::string_view customer)
{
    return has_retail_chain() && std::ranges::count(FirmSettings("tarvo").list("clienti"), customer) > 0;
}

}
