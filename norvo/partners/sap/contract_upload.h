// The contracts' files go to the server of the customers who follow their orders there. Its address and our
// login are the first three lines of "ftp_access.txt", beside the company's archive.
#pragma once

#include "kt4/transfers/transfers.h"
#include "norvo/partners/journal.h"

#include <chrono>
#include <span>

namespace norvo::sap {

// What can't be read stays empty, and is reported.
Kt2InetSession contract_server(const std::string& folder);

struct UploadedFile {
    int number;        // in the archive's journal
    std::string name;  // none: the server didn't let us in, and got nothing more of that contract's kind
    Result result;
};

// Touches neither archive nor windows: any thread may run it. What doesn't arrive keeps no other file here.
// Tells of each as soon as it is done.
void upload_contract_files(const Kt2InetSession& server, const std::string& folder,
    std::chrono::milliseconds pause, const std::function<void(const UploadedFile&)>& tell);
// Into the archive's journal and the person's. Answers how many have arrived.
int note_uploads(std::span<const UploadedFile> files, PartnerJournal& journal);

}

void upload_kpz();  // for a person, who sees what has arrived; the journal of the archive keeps it
