// The chosen orders one under the other or each in full, and afterwards the deletion of the evaded ones.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/LIAQ.h"
#include "panels/LIOR.h"

namespace norvo {

// 0, or `cancelled` when the print wasn't whole: nothing is deleted then.
Result lista_ord_cli(const LIOR::Options& wanted);
Result lista_ord_acq(const LIAQ::Options& wanted);  // to suppliers

// With "^^" as its last zone, a list of whole orders also brings each to the distributor's files. `about`
// names what was wrong.
using CollectOrder = Result (*)(Code archive, std::int32_t order, std::string& about);
void install_order_collector(CollectOrder collector);

class CustomerOrderListPanel final : public Panel<LIOR::Options> {
public:
    Result run(const Options& wanted) override { return lista_ord_cli(wanted); }

private:
    void start() override;
    void rules() override;
};

class PurchaseOrderListPanel final : public Panel<LIAQ::Options> {
public:
    Result run(const Options& wanted) override { return lista_ord_acq(wanted); }

private:
    void start() override;
    void rules() override;
};

}
