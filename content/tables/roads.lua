-- What a kart drives on. Tracks name these materials; everything that is not the road slows.
local numbered = require("tables.rows").numbered

-- mat_type
local road, slow, boost = 0, 1, 2

return {
  RoadMatCfg = numbered({
    {mat_type = road},                                                                    -- asphalt
    {mat_type = road, spc_max_speed_dumping = 0.02, spc_drift_angle_dumping = 0.05},      -- planks
    {mat_type = slow, slow_speed = 74, slow_max_acc = 70, slow_min_acc = 25},             -- grass
    {mat_type = slow, slow_speed = 62, slow_max_acc = 85, slow_min_acc = 30},             -- sand
    {mat_type = slow, slow_speed = 50, slow_max_acc = 100, slow_min_acc = 35},            -- shallow water
    {mat_type = boost, nitro_time = 1.1, nitro_speed = 172},                              -- boost pad
    {mat_type = road, spc_min_traction_ctrl = 0.35, spc_max_traction_ctrl = 0.55, spc_min_traction_speed = 40,
      spc_max_traction_speed = 130, spc_drift_start_angle_dumping = -0.2},                -- ice
  }, "mat_id"),
}
