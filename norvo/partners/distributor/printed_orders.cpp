/*
 * Sends a printed order to one of two collectors: archive DBAQ goes to the purchase files, any
 * other to the customers' ones. Firms without a distributor get success.
 */
#include "norvo/partners/distributor/printed_orders.h"

#include "norvo/partners/distributor/customer_files.h"
#include "norvo/partners/distributor/purchase_files.h"

namespace norvo {

Result collect_for_distributor(Code archive, std::int32_t order, std::string& about)
{
    if (!distributor::has_distributor())
        return 0;
    SentFile sent;
    const Result added = archive == DBAQ::code ? aggiungi_a_file_halmex(order, sent)
                                               : cdep_aggiungi_a_file_halmex(order, sent);
    about = sent.at;
    return added;
}

}
