// The labels for the parcels of a shipment.
#pragma once

#include "records/DBDF.h"

namespace norvo {

void stampa_soprapacco(RecordView<DBDF::Stored> document);  // one for each parcel, and at least one

}
