/*
 * Builds a form with two panels on a canvas of its own, inputs on the left and a scrolling list
 * with pictures on the right, and makes the inputs answer in a status line. The constructor makes
 * the root first, then fills the panels and connects the handlers last, since these need the
 * widgets that AddInputs has stored. Sound follows two of the inputs: the volume slider and the
 * music toggle.
 */
#include "tests/support/form/SampleForm.h"

#include "engine/audio/Audio.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Raycaster.h"

using namespace engine;

namespace Ombrin::Sample {

namespace {

constexpr float EdgeGap = 24;

}

void SampleForm::AddInputs(Transform& panel) {
    const auto label = [&](float y, std::string text) {
        m_kit.AddText(panel, {26, y, 130, 38}, std::move(text), 18, WidgetKit::Faint);
    };
    label(84, "名字 Name");
    name = m_kit.AddField(panel, {154, 84, 270, 38}, "请输入名字 / Your name");
    name->SetCharacterLimit(16);
    label(134, "密码 Password");
    password = m_kit.AddField(panel, {154, 134, 270, 38}, "至少六位 / Six or more");
    password->SetKind(InputKind::Password);
    label(184, "职业 Class");
    profession = m_kit.AddDropdown(panel, {154, 184, 270, 38});
    profession->SetOptions(
        {"剑客 Swordsman", "法师 Mage", "弓手 Archer", "医者 Healer", "刺客 Assassin", "道士 Taoist"});

    label(240, "音量 Volume");
    volume = m_kit.AddSlider(panel, {166, 240, 246, 38});
    label(284, "等级 Level");
    level = m_kit.AddSlider(panel, {166, 284, 246, 38});
    level->SetWholeNumbers(true);
    level->SetMax(10);
    level->SetMin(1);
    remember = m_kit.AddToggle(panel, {26, 342, 190, 28}, "记住我 Remember");
    music = m_kit.AddToggle(panel, {234, 342, 190, 28}, "音乐 Music");

    enter = m_kit.AddButton(panel, {26, 394, 194, 46}, "进入游戏 Enter");
    reset = m_kit.AddButton(panel, {230, 394, 194, 46}, "重置 Reset");
    status = m_kit.AddText(panel, {26, 452, 398, 30}, "<color=#8fa3c4>欢迎！Welcome!</color>", 17, WidgetKit::Pale);
}

void SampleForm::AddPictures(Transform& panel) {
    list = m_kit.AddList(panel, {24, 84, 336, 238});
    // The rows are all created at the same place, and this layout puts them below each other. The
    // fitter then makes the content as tall as its rows, which gives the list something to scroll.
    const Ref<VerticalLayout> rows = list->Content()->AddComponent<VerticalLayout>();
    rows->spacing = 3;
    list->Content()->AddComponent<ContentFitter>()->SetFit(Axis::Vertical, Fit::PreferredSize);
    constexpr std::string_view deeds[] = {"击败黑风寨主 Beat the bandit chief", "获得玄铁剑 Found the iron sword",
                                          "到达昆仑山 Reached Mount Kunlun", "完成每日任务 Finished the daily tasks"};
    for (int i = 0; i < 24; ++i) {
        // Even and odd rows differ in alpha to tell them apart. The deeds repeat after four: i = 5
        // shows "06" with the second one.
        const Ref<Image> row = m_kit.AddImage("Row", list->Content()->GetTransform(), {0, 0, 1, WidgetKit::RowHeight},
                                              m_kit.shapes.row, {0.55f, 0.68f, 1, i % 2 == 0 ? 0.1f : 0.04f});
        m_kit.AddText(row->GetTransform(), {10, 0, 300, WidgetKit::RowHeight},
                      Format("<color=#d8b878>{0:D2}</color>  {1}", i + 1, deeds[i % 4]), 15, WidgetKit::Pale);
    }

    const Ref<Image> filled = m_kit.AddImage("Cooldown", panel, {24, 342, 64, 64}, m_kit.shapes.gem);
    // The same gem in black lies over the first one, and only 0.35 of it is filled, as on a skill
    // that is still cooling down.
    const Ref<Image> shade =
        m_kit.AddImage("Shade", filled->GetTransform(), {0, 0, 64, 64}, m_kit.shapes.gem, {0, 0, 0, 0.65f});
    shade->SetType(ImageType::Filled);
    shade->SetFillAmount(0.35f);
    m_kit.AddImage("Weave", panel, {100, 342, 92, 64}, m_kit.shapes.weave, {0.4f, 0.62f, 0.98f, 1})
        ->SetType(ImageType::Tiled);
    // A raw image takes a texture without a sprite. 156 by 64 is half the landscape's size, so its
    // proportions stay.
    const Ref<RawImage> raw = m_kit.AddRect("Raw", panel, {204, 342, 156, 64}).AddComponent<RawImage>();
    raw->SetTexture(m_kit.shapes.landscape);
    const Ref<Text> rich = m_kit.AddText(panel, {24, 416, 336, 66},
                                         "<b>粗体 Bold</b>, <i>斜体 slanted</i>, <size=24>大 large</size>, "
                                         "<color=#16e249>绿色 green</color> and <color=#ff8a5c>橙色 orange</color>.",
                                         16, WidgetKit::Pale);
    rich->SetAnchor(TextAnchor::UpperLeft);
}

void SampleForm::Connect() const {
    // The widgets outlive the form object, which is only a way to build them.
    const Ref<Text> line = status;
    // Holds its own reference to the status text, and the check skips the message once that text
    // is gone.
    const auto say = [line](std::string text) {
        if (line)
            line->SetText(std::move(text));
    };
    // Naming the fields in the handlers would capture this, which may be gone when they run. These
    // copies are captured instead, and restore takes the other widgets the same way.
    const auto [n, p] = std::pair(name, profession);
    const auto restore = [n, w = password, p, v = volume, l = level, r = remember, m = music] {
        n->SetText("");
        w->SetText("");
        p->SetValue(0);
        v->SetValue(0.6f);
        l->SetValue(4);
        r->SetOn(true);
        m->SetOn(true);
    };
    // Called before any handler is added, so setting the first values leaves the welcome in the
    // status line.
    restore();
    Mortal* const owner = root.Get();
    enter->clicked.Add(Bind(owner, [=] {
        // The value is an index into the options and must lie within them. The name "Li" with
        // value 0 is greeted as "Li" in the first half and as "Swordsman" in the second.
        say(n->GetText().empty() ? "<color=#ff8a5c>请先输入名字。Please enter a name first.</color>"
                                 : Format("你好，<color=#f0cf8a>{0}</color>！Hello, {1}.", n->GetText(),
                                          p->Options()[static_cast<std::size_t>(p->Value())]));
    }));
    reset->clicked.Add(Bind(owner, [=] {
        // Restoring comes first: the changes may make the other handlers speak, and the message
        // below has to be the last.
        restore();
        say("已重置。Everything is as it was.");
    }));
    // The slider's value counts as a part of one, so 0.6 is shown as 60%.
    volume->changed.Add(Bind(owner, [=](float value) { say(Format("音量 Volume {0:F0}%", value * 100)); }));
    volume->changed.Add(Bind<&Audio::SetVolume>());
    // The starting value was set before the handler above existed, so the sound is brought in line
    // here.
    Audio::SetVolume(volume->Value());
    // The toggle says whether music plays, while the call asks whether it is paused, hence the
    // negation.
    music->changed.Add(Bind(owner, [](bool isOn) { Audio::SetPaused(!isOn); }));
    level->changed.Add(Bind(owner, [=](float value) { say(Format("等级 Level {0:F0}", value)); }));
    profession->changed.Add(Bind(owner, [=](int) { say("职业已改变。Another class."); }));
}

RectTransform& SampleForm::AddPanel(float side, float width, std::string title) {
    const Ref<Image> panel = m_kit.AddImage("Panel", root->GetTransform(), {0, 0, width, 500}, m_kit.shapes.panel);
    RectTransform& rect = panel->GetRectTransform();
    // A side of 0 is left and 1 is right. Pivot and anchors share it, so the panel's outer edge
    // hangs on the same edge of the screen, halfway up, and the position moves it 24 inwards: -24
    // on the right, 24 on the left.
    rect.SetPivot({side, 0.5f});
    rect.SetAnchors({side, 0.5f}, {side, 0.5f});
    rect.SetAnchoredPosition({side > 0 ? -EdgeGap : EdgeGap, 0});
    // Title and line are 48 narrower than the panel, which leaves 24 free on each side.
    m_kit.AddText(rect, {24, 18, width - 48, 44}, std::move(title), 26, WidgetKit::Gold)->SetStyle(FontStyle::Bold);
    m_kit.AddImage("Line", rect, {24, 66, width - 48, 1}, {},
                   {WidgetKit::Gold.r, WidgetKit::Gold.g, WidgetKit::Gold.b, 0.35f});
    return rect;
}

SampleForm::SampleForm() {
    root = Object::CreateWith<RectTransform>("Sample form");
    // Below whatever the game itself shows.
    root->AddComponent<Canvas>()->SetSortingOrder(-10);
    const Ref<CanvasScaler> scaler = root->AddComponent<CanvasScaler>();
    // The scale follows the width alone, because the width is what the panels share: 24 + 450 +
    // 384 + 24 = 882 units, before any space between them.
    scaler->mode = ScaleMode::ScaleWithScreenSize;
    // Both panels fit beside each other in any window.
    scaler->matchWidthOrHeight = 0;
    root->AddComponent<CanvasRaycaster>();
    AddInputs(AddPanel(0, 450, "创建角色 <size=19>Create a character</size>"));
    AddPictures(AddPanel(1, 384, "江湖见闻 <size=19>Deeds and sights</size>"));
    Connect();
}

}
