#pragma once

#include <map>
#include <string>

// The backend's copy of a save, as it was read: values by the save's own keys.
class PlayerRecord {
public:
    std::map<std::string, std::string, std::less<>> values;

    // Decides between record and save, where the record is that of `userId`. Afterwards the save belongs to that account,
    // and is on the disk with all that the record lacks marked as unsent.
    void Reconcile(const std::string& userId) const;

private:
    bool IsEmpty() const;
    bool ShowsMoreProgress() const;
    void ReplaceSave(bool isClassroom) const;
    void MergeIntoSave(bool isClassroom) const;
    void MarkWhatIsMissing() const;
};
