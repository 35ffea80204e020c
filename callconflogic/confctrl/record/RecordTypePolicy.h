#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "confctrl/record/RecordCell.h"
#include "confctrl/record/RecordLayoutPolicy.h"
#include "confctrl/record/RecordNameCacheMgr.h"
#include "confctrl/record/RecordPolicy.h"
#include "qvo/sdk/recording.h"

/// What a recording shows of the conference at one moment. Made on the logic thread, read by all others.
struct RecordScene {
    struct User {
        std::string name;
        bool hasVideo = true;
    };

    bool isSharing = false;
    bool isRejoining = false;
    bool isCameraOpen = true;  ///< that of any other participant
    RecordViews views;
    RecordedView recorded;           ///< for a recording with a single picture
    std::map<uint32_t, User> users;  ///< the recorded participants who are present

    /// A participant who is not present has neither a name nor a video. 0 stands for the participant whom the
    /// stream shows.
    User GetUser(uint32_t userId) const {
        const auto user = users.find(userId);
        return user == users.end() ? User{.name = {}, .hasVideo = userId == 0} : user->second;
    }
};

/// Decides where on the canvas each picture belongs, and composes the canvas. Pictures are placed on the
/// threads that bring them. The canvas is composed on one other thread.
class IRecordTypePolicy {
public:
    explicit IRecordTypePolicy(const RecordResolution& resolution) : m_resolution(resolution) {}
    virtual ~IRecordTypePolicy() = default;

    const RecordResolution& GetRecordResolution() const { return m_resolution; }

    /// Arranges the pictures for these views. Returns whether anything has changed. Logic thread.
    virtual bool LocalRecordLayout(const QVOSDK::tagRecordLayoutInfo&,
                                   const std::vector<QVOSDK::tagRecordWndInfo>&, const RecordViews&) {
        return false;
    }
    /// The places that the last layout has assigned.
    virtual RecordCells GetCells() const { return {}; }

    // The cells for a picture. None if it is not recorded.
    virtual RecordCells FindCaptureCells(const RecordScene& scene) = 0;
    virtual RecordCells FindUserCells(const RecordScene& scene, const std::string& rtcUserId,
                                      uint32_t streamWidth, uint32_t streamHeight) = 0;
    virtual RecordCells FindShareCells(const RecordScene& scene) = 0;

    /// False if there is nothing to draw.
    virtual bool GetOneFrameData(const I420View& canvas, const RecordScene& scene) = 0;
    /// Draws the first picture of a recording, with the subject of the conference.
    void DrawPlaceholderFrame(const I420View& canvas, const std::string& subject);

    /// The participants whose names and camera states the scene has to contain.
    virtual std::vector<uint32_t> GetUserIds(const RecordScene& scene) const = 0;

protected:
    void DrawName(const std::string& name, const I420View& target);

private:
    const RecordResolution m_resolution;
    RecordNameCacheMgr m_names;
};

/// Shows one picture: the shared content, else the video that the record policy picks, else the name of that
/// participant.
class RecordSinglePolicy final : public IRecordTypePolicy {
public:
    explicit RecordSinglePolicy(int32_t cpuLevel)
        : IRecordTypePolicy(RecordResolution::Of(cpuLevel, false)) {}

    RecordCells FindCaptureCells(const RecordScene& scene) override;
    RecordCells FindUserCells(const RecordScene& scene, const std::string& rtcUserId, uint32_t streamWidth,
                              uint32_t streamHeight) override;
    RecordCells FindShareCells(const RecordScene& scene) override;
    bool GetOneFrameData(const I420View& canvas, const RecordScene& scene) override;
    std::vector<uint32_t> GetUserIds(const RecordScene& scene) const override;

private:
    RecordCells UseCellFor(RecordCellContent content);

    SizeFilter m_sizes;
    std::mutex m_mutex;
    std::shared_ptr<RecordCell> m_cell;
};

/// Shows several pictures, in the windows that the application asks for.
class RecordMultiPolicy final : public IRecordTypePolicy {
public:
    explicit RecordMultiPolicy(int32_t cpuLevel) : IRecordTypePolicy(RecordResolution::Of(cpuLevel, true)) {}

    bool LocalRecordLayout(const QVOSDK::tagRecordLayoutInfo& layout,
                           const std::vector<QVOSDK::tagRecordWndInfo>& windows,
                           const RecordViews& views) override;
    RecordCells GetCells() const override;
    RecordCells FindCaptureCells(const RecordScene& scene) override;
    RecordCells FindUserCells(const RecordScene& scene, const std::string& rtcUserId, uint32_t streamWidth,
                              uint32_t streamHeight) override;
    RecordCells FindShareCells(const RecordScene& scene) override;
    bool GetOneFrameData(const I420View& canvas, const RecordScene& scene) override;
    std::vector<uint32_t> GetUserIds(const RecordScene& scene) const override;

private:
    void FillCell(RecordCell& cell, const I420View& canvas, const RecordScene& scene);

    mutable std::mutex m_mutex;
    RecordCells m_cells;  // replaced as a whole
};
