#pragma once
#include <cstdint>
#include <string>

// The addresses of pictures, sounds, maps and models on the servers. They begin with the addresses in ServerConfig.
struct UrlManager {
    // Sets the addresses in the following line. Called when the configuration was read, and again when it has changed.
    static void init();

    static inline std::string resURL, iconURL, imgURL, soundURL, playerURL, mapURL, modalURL;
    static std::string mapDir();

    // Textures and models exist in a format for each kind of device. This is the folder for this device, such as
    // "android".
    static std::string deviceFolder();
    // Appends the folder for this device to the name of a folder with textures: "icon" gives "icon/android", for
    // example.
    static std::string getPackName(const std::string& name);

    // Icons.
    static std::string getIcon(const std::string& name) { return icon("icon", name); }
    static std::string getBossHead(const std::string& name) { return icon("boss", name); }
    static std::string getStateImg(const std::string& id) { return icon("state", id); }
    static std::string getToolImg(const std::string& cid) { return icon("tool", cid); }
    static std::string getKqiQiImg(const std::string& name) { return icon("kaiqi", name); }
    static std::string getZhenbaoSkill(const std::string& name) { return icon("heji", name); }
    static std::string getLianHunimg(const std::string& name) { return icon("feisheng", name); }
    static std::string getModuleSkin(const std::string& name) { return modalURL + name + ".atf"; }
    // The icon of an item or of a skill. `catename` is the name of the file.
    static std::string getItemicon(const std::string& catename, int32_t cid);

    // Pictures.
    static std::string getOtherImg(const std::string& name) { return imgURL + "other/" + name + ".atf"; }
    static std::string getDescHeadImg(const std::string& name);
    static std::string getCompPng(const std::string& name, bool jpg = false);
    static std::string getNpcBiaoti(const std::string& cid);
    // The whole map of a scene.
    static std::string getMaxmapurl(int scene);

    // The following functions are only called by downloaded scripts. They return the addresses of pictures.
    static std::string getSkillIcon(const std::string& cid) { return icon("skill", cid); }
    static std::string getDiyiImg(const std::string& name) { return icon("diyi", name); }
    static std::string getTitleimg(const std::string& name) { return icon("diyi", name); }
    static std::string diedTishi(const std::string& name) { return icon("bianqiang", name); }
    static std::string getTeHui(const std::string& name) { return icon("tehui", name); }
    static std::string getCangBImg(const std::string& name) { return icon("cangbaotu", name); }
    static std::string getActivity(const std::string& key) { return icon("huodong", key); }
    static std::string getGuangHui(const std::string& key) { return icon("guanghui", key); }
    static std::string getGoJiDiTuImg(const std::string& key) { return icon("gaojiditu", key); }
    static std::string getImgURLpng(const std::string& name) { return imgURL + name + ".atf"; }
    static std::string getImgURLCangbaotu(const std::string& name) { return imgURL + "cangbaotu/" + name + ".atf"; }
    static std::string getYongzheImg(const std::string& name) { return imgURL + "yongzhezhilu/" + name + ".atf"; }
    static std::string getFuLiImg(const std::string& name) { return imgURL + "fuli/" + name + ".atf"; }
    static std::string getShiZhuangName(const std::string& name) { return imgURL + "shizhuang/" + name + ".atf"; }
    static std::string getShiZhuang(const std::string& name) { return imgURL + "waiguan/" + name + ".atf"; }
    static std::string getZuoShangImg(const std::string& name) { return imgURL + "zuoshang/" + name + ".png"; }
    static std::string getZuoshangImg(const std::string& name) { return imgURL + "zuoshangtips/" + name + ".atf"; }
    static std::string getNewBieopneImg(const std::string& name) { return imgURL + "xingongneng/" + name + ".png"; }
    static std::string getMinMapImg(const std::string& name) { return imgURL + "xiaoditu/" + name + ".atf"; }
    static std::string getFubenImg(const std::string& name) { return imgURL + "fuben/" + name + ".atf"; }
    static std::string getGongChengTiShi(const std::string& name) { return imgURL + "gongchengtishi/" + name + ".atf"; }
    static std::string getBianqiangimg(int index);

    // Sounds.
    static std::string getAudioMusic(const std::string& name) { return sound("audio/" + name); }
    static std::string getModuleSound(const std::string& name) { return sound("mokuai/" + name); }
    static std::string getNpcMusic(const std::string& name) { return sound("npc_sound/" + name); }
    static std::string getScenceMusic(const std::string& scid) { return sound(scid); }

    // The file with the frames of a model in one action, such as walking. `category` is its folder, and `name` the name
    // of the model. A negative action gives a file with a still picture.
    static std::string getURL(const std::string& category, const std::string& name, int action,
                              const std::string& ext = "dat");
    // Two folders with still pictures, which can be passed to getURL() as `category`.
    static std::string getOtherDat() { return "img" + getPackName("") + "/other"; }
    static std::string getNPCnameImg() { return "icon/" + getPackName("npc_name"); }

private:
    static std::string icon(const std::string& pack, const std::string& name);
    static std::string sound(const std::string& name);
};
