// A customer's or supplier's address as it stands on a letter or a label.
#pragma once

#include "norvo/prints/address_lines.h"
#include "norvo/session/records.h"
#include "records/DBCF.h"

namespace norvo {

AddressLines address_of(RecordView<DBCF::Stored> party);

}
