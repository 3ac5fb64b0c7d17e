// The desk beside the menus: whose company is open, which of its warehouses, in which year, and who works on
// it.
#pragma once

namespace norvo {

void show_company_on_desk();
void open_desk();  // asks for another company or warehouse

}
