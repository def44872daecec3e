-- Karts and wheels. A kart in a race drives with the sum of three rows: the kart's own, its wheels' and its driver's.
-- Speeds are km/h, turning degrees per second, times seconds, lengths metres.
local rows = require "tables.rows"
local numbered, with, map = rows.numbered, rows.with, rows.map

-- The even-tempered kart; the others say what they do differently.
local base = {
  mass = 150, max_speed = 128, acc = 62, traction = 6, suv = 0.25,
  min_speed_angle = 92, max_speed_angle = 50, slide_angle = 14, slide_delay = 0.3, min_slide_speed = 60,
  drift_start_angle = 15, drift_angle = 58, drift_inner_angle = 34, drift_outer_angle = 30, min_drift_speed = 55,
  drift_nitro_speed = 154, first_boost_time = 0.65, second_boost_time = 1.15,
  first_drift_boost_angle = 48, second_drift_boost_angle = 104,
  wind_break = 1, wind_broken_angle = 13, wind_broken_dist = 16,
  speed_mode_accum_blue = 0.14, speed_mode_accum_red = 0.25, speed_mode_nitro_speed = 168, speed_mode_nitro_time = 2.5,
  jump_height = 0.45, jump_up_time = 0.16,
  -- how it leans; looks only
  turn_chassis_vis_angle = 4, turn_wheel_vis_angle = 24, turn_vis_angle_speed = 110,
  slide_chassis_vis_angle = 11, slide_wheel_vis_angle = 28, slide_vis_angle_speed = 130,
  drift_chassis_vis_angle = 27, drift_wheel_vis_angle = 20, drift_wheel_vis_max_angle = 36, drift_vis_angle_speed = 170,
  turn_tilt = 2, slide_tilt = 3, drift_tilt = 5,
}

local karts = {
  {name = "Pebble", engine = "soft", lev = 1, drive = {}},
  -- light: off the line first, into every gap, and pushed around by everybody
  {name = "Sparrow", engine = "soft", lev = 1,
    drive = {mass = 118, max_speed = 124.5, acc = 76, min_speed_angle = 102, max_speed_angle = 56, traction = 7}},
  -- heavy: slow to wake, hard to stop, fastest on a long straight
  {name = "Anvil", engine = "deep", lev = 2,
    drive = {mass = 205, max_speed = 133, acc = 50, min_speed_angle = 84, max_speed_angle = 44, traction = 5.2}},
  -- lives sideways: boosts come early, a plain corner is not its thing
  {name = "Skimmer", engine = "whirr", lev = 3,
    drive = {max_speed = 126.5, drift_angle = 64, drift_inner_angle = 39, drift_start_angle = 18, first_drift_boost_angle = 41,
      second_drift_boost_angle = 88, max_speed_angle = 46, traction = 5.5}},
  -- grass is a road, too
  {name = "Thistle", engine = "deep", lev = 3,
    drive = {mass = 165, max_speed = 126, acc = 66, suv = 0.62, jump_height = 0.6, wind_break = 1.15}},
  -- few boosts, but long ones
  {name = "Lantern", engine = "whirr", lev = 5,
    drive = {max_speed = 127, acc = 58, drift_nitro_speed = 162, first_boost_time = 0.8, second_boost_time = 1.4,
      first_drift_boost_angle = 54, second_drift_boost_angle = 116, speed_mode_nitro_time = 3}},
}

-- Small wheels answer quickly, big ones roll over what lies in the way.
local small, middle, big = 0, 1, 2
local wheels = {
  {name = "Button", size = middle, radius = 0.24, drive = {mass = 8}},
  {name = "Marble", size = small, radius = 0.2, drive = {mass = 6, acc = 5, max_speed = -1.5, max_speed_angle = 2}},
  {name = "Dune", size = big, radius = 0.3, drive = {mass = 14, suv = 0.15, acc = -3, traction = 0.4}},
  {name = "Ribbon", size = middle, radius = 0.24,
    drive = {mass = 8, max_speed = 1.5, drift_angle = 3, traction = -0.5, suv = -0.05}},
}

-- Four wheels, seen from the kart's middle: half the track, half the wheelbase.
local function axles(scale, halfTrack, halfBase, height)
  local row = {wheel_exist = 0}
  for slot, place in pairs {LF = {0, -1, 1}, RF = {2, 1, 1}, LB = {5, -1, -1}, RB = {7, 1, -1}} do
    row.wheel_exist = row.wheel_exist + 2 ^ place[1]
    row[slot .. "_pos_X"], row[slot .. "_pos_Y"], row[slot .. "_pos_Z"] = place[2] * halfTrack, height, place[3] * halfBase
    row[slot .. "_Sus_Len"], row[slot .. "_Sus_Jump_Speed"] = 0.1 * scale, 1.4
    row[slot .. "_Sus_Acc"], row[slot .. "_Sus_Damp"] = 36, 0.55
  end
  return row
end

return {
  KartCfg = numbered(map(karts, function(kart) return with(with(base, kart.drive), {name = kart.name}) end)),
  WheelParamCfg = numbered(map(wheels, function(wheel) return with(wheel.drive, {name = wheel.name}) end)),

  KartBodyCfg = numbered(map(karts, function(kart, id)
    return {
      _prefabDisplay = "Kart_" .. kart.name, _icon = "Icon_Kart_" .. kart.name, _engineSoundRes = kart.engine,
      _susSmallId = 0, _susMidId = 1, _susBigId = 2, _offset = 0, _offsetZ = 0, _cameraOffsetZ = 0,
      _isShow = 1, _weight = id, _lev = kart.lev, _info = "Kart_Info_" .. id, _slotCount = 3, _nitrogenCount = 1, _roleAnimType = 0,
    }
  end)),
  KartBodyExCfg = numbered(map(karts, function()
    return {pos_X = 0, pos_Y = 0.3, pos_Z = 0, size_X = 1.2, size_Y = 0.9, size_Z = 1.9}
  end)),
  KartWheelCfg = numbered(map(wheels, function(wheel, id)
    return {
      _prefabDisplay = "Wheel_" .. wheel.name, _icon = "Icon_Wheel_" .. wheel.name, _radius = wheel.radius, _type = wheel.size,
      _weight = id, _info = "Wheel_Info_" .. id,
    }
  end)),

  KartSuspensionCfg = numbered {
    {_prefabDisplay = "Suspension_Small", _wheelNum = 4, _wheelScale = 1},
    {_prefabDisplay = "Suspension_Middle", _wheelNum = 4, _wheelScale = 1},
    {_prefabDisplay = "Suspension_Big", _wheelNum = 4, _wheelScale = 1},
  },
  KartSuspensionExCfg = numbered {axles(0.8, 0.5, 0.62, 0.2), axles(1, 0.52, 0.64, 0.24), axles(1.3, 0.56, 0.68, 0.3)},
}
