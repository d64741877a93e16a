#pragma once

#include "engine/objects/component.h"
#include "game/backend/backend_transport.h"

// What every caller of the backend can rely on, whatever the transport does: each call gets exactly one reply, on the main
// thread at the beginning of a later frame, also while the game's time stands still, and after 16 seconds at the latest.
class BackendClient {
public:
    using Reply = std::function<void(const Answer&)>;

    // A merged write that the backend has stored.
    Event<std::string /*child*/, std::string /*value*/> onStored;

    bool IsReachable() const;
    void SetAccount(std::string userId) { m_UserId = std::move(userId); }  // of the calls that follow

    // Takes effect after all earlier calls and merged writes. No reply comes to an owner that is gone.
    void Call(BackendCall call, Component& owner, Reply reply);

    // Writes to the children of one node are collected for a second, the last value of each, and go as one update.
    void MergeWrite(std::string_view path, std::string child, std::optional<std::string> value);
    void SendMergedWrites();
    bool HasOpenWrites() const;

    void BeginFrame();
    void SignOut();  // sends the merged writes; all open calls then end as Cancelled
    void Quit();     // the same, after a short wait for their answers

private:
    struct OpenCall {
        Reply reply;
        int64_t deadline;  // in real time
        bool isWrite;
        std::optional<Answer> answer;
    };

    void Send(BackendCall call, Reply reply);
    void SendWrites(const std::string& path, BackendCall::Changes changes);
    void OnWritesAnswered(const BackendCall& call, Outcome outcome);
    void Receive(float waitSeconds);
    void CancelOpenCalls();
    void DeliverReplies();

    std::string m_UserId;
    std::map<int64_t, OpenCall> m_OpenCalls;
    int64_t m_LastCallId = 0;

    std::string m_MergedPath;
    BackendCall::Changes m_Merged;
    int64_t m_MergedDeadline = 0;
    std::map<std::string, int64_t> m_NewestWrite;  // by path of the child: the open call that carries its last value
};
