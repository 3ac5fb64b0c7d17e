// What a supplier still has of an article, asked of his service. The room that knows the way there installs
// it; cards show the button "Disponibilità" while it is offered.
#pragma once

#include "kt4/base/error.h"
#include "rules/decimal.h"

#include <optional>
#include <string>
#include <vector>

namespace norvo {

struct SupplierStock {
    rules::Dec available;
    rules::Dec expected;
};

struct SupplierService {
    bool (*is_offered)() = nullptr;
    // An answer for each code, in their order, or none where he gave none: the result is then the first
    // failure. A small window says that it waits, and can stop it.
    Result (*ask)(const std::vector<std::string>& codes, std::vector<std::optional<SupplierStock>>& answers)
        = nullptr;
};

inline SupplierService& supplier_service()
{
    static SupplierService installed;
    return installed;
}

inline bool has_supplier_service()
{
    const SupplierService& service = supplier_service();
    return service.is_offered && service.is_offered();
}

}
