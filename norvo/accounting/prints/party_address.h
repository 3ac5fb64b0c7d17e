// A customer's or supplier's address as it stands on a letter or a label.
#pragma once

#include "norvo/session/records.h"
#include "records/DBCF.h"

#include <array>
#include <string>

namespace norvo {

using AddressLines = std::array<std::string, 4>;

// Name, second line, street and town; blank ones leave no gap.
AddressLines address_of(RecordView<DBCF::Stored> party);

// Into the fields of a layout, one a line.
template <class Band> void set_address(Band band, const auto& fields, const AddressLines& address)
{
    for (std::size_t i = 0; i < address.size(); ++i)
        band.set(fields[i], address[i]);
}

}
