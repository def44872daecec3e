// An item or skill that lies, rolls or flies on the course, as the last visual record has it.
#pragma once

#include "record/RecordFields.h"
#include "record/VisualRecord.h"

struct SkillObjectData {
  int m_instKey = 0, m_skillId = 0, m_state = 0, m_prevState = 0;
  engine::Vector3 m_pos;
  engine::Quaternion m_rot;
  int m_targetKartId = 0;
  int16_t m_data = 0;
  bool valid = true;          // listed in that record
  int m_localActionFlag = 0;  // how far its own show has come

  void ParseVisData(const VisSkillObject& record) {
    m_prevState = m_state;
    m_instKey = record.instKey;
    m_skillId = record.skillId;
    m_state = record.state;
    m_pos = record.pose.position;
    m_rot = record.pose.rotation;
    m_targetKartId = record.targetKartId;
    m_data = record.data;
    valid = true;
  }
  // The same from the record's own bytes, behind the key.
  void ParseVisDataEx(engine::ByteReader& reader) {
    VisSkillObject record;
    record.Each(RecordFields(reader));
    ParseVisData(record);
  }
};
