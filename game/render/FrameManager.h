// Remembers how smoothly the last races ran at each picture quality, and advises a quality from that.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"
#include "game/render/RenderTypes.h"

class FrameManager final : public Singleton<FrameManager> {
public:
    static void Describe(ClassDescription<FrameManager>& about);

    void Init();                      ///< reads the stored records
    void PrepareForRecord();          ///< a race begins: a new record for the current quality
    void RecordData(float frameNum);  ///< the race's frames per second so far
    void AutomationCheck();           ///< sets the advised quality

private:
    /// The races of one quality, the oldest first.
    struct PictureFrameData {
        void Read(size_t recordNum);
        void Open(size_t recordNum);
        void Store(size_t record) const;
        float GetAverageFrame() const;    ///< -1 without any
        int GetBestPictureValue() const;  ///< 0: no advice

        HighMiddleLowPlace m_placeEnum;
        std::string m_defaultStr;
        std::array<float, 2> m_frameLevelList;  ///< frames per second above which middle and high quality are advised
        std::vector<float> m_frameDic;
    };
    PictureFrameData* CurrentData();

    std::vector<PictureFrameData> m_PictureData;
    bool isFinishInit = false;
};
